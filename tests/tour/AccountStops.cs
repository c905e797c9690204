/*
 * Walks a visitor through deleting an account, signing in with two differing saves, and the errors
 * that can end a session. The stops start from `InLobby`, which makes sure that a save was
 * uploaded, and sign in through `SignInAs`, which leaves the popup that follows to its caller.
 * Refusals are queued in `Faults` right before the press that should meet them, so that an earlier
 * request to the same path doesn't use them up.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;

namespace Glintmoor.Tour;

/// <summary>The player's account: signing in and out, two saves, and its end.</summary>
static class AccountStops
{
    [Stop("settings", 60)]
    static void Settings(Visitor visitor)
    {
        InLobby(visitor, 12);
        visitor.Press("Settings");
        visitor.Photograph();
        visitor.Press("DeleteAccount");
        visitor.Photograph("deletion");
        visitor.Press("DataNotice");
        visitor.Press("SubscribeNotice");
        visitor.Photograph("deletion-agreed");
        visitor.Press("AgreeDeletion");
        // The word has to be typed into its field before the deletion is confirmed, so the field
        // is pressed first.
        visitor.Press("DeletionWord");
        visitor.Type("DELETE");
        visitor.Photograph("deletion-word");
        visitor.Press("ConfirmDeletion");
        visitor.Wait(1);
        visitor.Photograph("deletion-complete");
    }

    // A player signs in, and finds there the save of another machine.
    [Stop("sign-in", 61, "--sign-in")]
    static void SignIn(Visitor visitor)
    {
        // The other machine comes first and is closed before this visitor starts. Its save must
        // already belong to Wren, or there would be nothing to choose between.
        using (var other = visitor.Beside("--sign-in"))
        {
            InLobby(other, 30);
            // Makes the other save differ from the one that this visitor brings.
            other.Run(static () => Trade.Give([new(2000) { Where = "tour" }]));
            SignInAs(other, "Wren");
            other.Photograph("connected");
            other.Press("OK");
        }
        InLobby(visitor, 12);
        visitor.Photograph("banner");
        SignInAs(visitor, "Wren");
        visitor.Photograph("choice");
        // Answers the choice with the save from the service, which is the other machine's.
        visitor.Press("SyncServer");
        visitor.WaitFor(() => visitor.Find("OK") != null);
        visitor.Wait(.5);
        visitor.Press("OK");
        visitor.Wait(1);
        visitor.Photograph("taken");
        visitor.Press("DataSync");
        visitor.Photograph("signed-in");
        visitor.Press("SignOut");
        visitor.Wait(1);
        visitor.Photograph("disconnected");
        visitor.Press("OK");
        visitor.Wait(.5);
        visitor.Press("DataSync");
        visitor.Press("ConnectFacebook");
        visitor.Faults.Next(Services.Fault.Refused, "/torvane");
        // Calls `SayName` instead of `SignInAs`, because the presses before it already led to the
        // question for the name.
        SayName(visitor, "Wren");
        visitor.Photograph("failed");
    }

    // What players see when their account was deleted elsewhere, or can't be deleted.
    [Stop("account-ends", 62, "--sign-in")]
    static void Ends(Visitor visitor)
    {
        InLobby(visitor, 12);
        SignInAs(visitor, "Ada");
        visitor.Press("OK");
        visitor.Wait(.5);
        visitor.Press("DeleteAccount");
        visitor.Press("DataNotice");
        visitor.Press("SubscribeNotice");
        visitor.Press("AgreeDeletion");
        visitor.Press("DeletionWord");
        visitor.Type("DELETE");
        // Queued after the sign-in, which also talks to `/torvane` and would have met the refusal
        // instead.
        visitor.Faults.Next(Services.Fault.Refused, "/torvane");
        visitor.Press("ConfirmDeletion");
        visitor.Wait(1);
        visitor.Photograph("deletion-failed");
        visitor.Press("AccountDeletionFailPopupOK");
        visitor.Faults.Next(Services.Fault.Expired, "/fennick");
        // The gift changes the save, and the request that follows from it meets the expired
        // session.
        visitor.Run(static () => Trade.Give([new(10) { Where = "tour" }]));
        visitor.Wait(1);
        visitor.Photograph("session-expired");
        // Shows the alert directly; no other machine deletes the account here.
        visitor.Run(static () => Flow.Run(TorvaneHelper.ShowAccountDeletedAlert));
        visitor.Wait(1);
        visitor.Photograph("deleted-elsewhere");
    }

    static void InLobby(Visitor visitor, int levels)
    {
        visitor.InLobby(levels);
        visitor.Rest();
        // The upload below has to wait until the sync is ready.
        visitor.WaitFor(static () => FennickHelper.IsSyncInitialized);
        visitor.Run(static () => FennickHelper.UploadClientData(UserLevelDataConverter.Name, 0));
        visitor.Wait(.2);
    }

    static void SignInAs(Visitor visitor, string name)
    {
        visitor.Press("Settings");
        visitor.Press("DataSync");
        visitor.Photograph("offer");
        visitor.Press("ConnectFacebook");
        visitor.Wait(.3);
        visitor.Photograph("name");
        SayName(visitor, name);
    }

    static void SayName(Visitor visitor, string name)
    {
        visitor.Type(name);
        visitor.Press("SignInOK");
        // Leaves time for the answer, whether it is a welcome, a choice between saves or a
        // failure.
        visitor.Wait(1.5);
    }
}
