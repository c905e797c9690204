/*
 * Holds the fixed texts under which events, their values and properties are sent, grouped in
 * nested classes by receiver or purpose. The values leave the program and the identifiers don't,
 * so changing a value starts a separate series at the receiver, while renaming an identifier
 * touches only the callers. All are compile-time constants: another assembly that uses one carries
 * its own copy and must be built again after a change. The groups overlap in meaning, as with
 * LOGIN, which is "af_login" in one and "login" in another, so take a name from the group that
 * fits its receiver.
 */
namespace Glintmoor.Game.Analytics;

/// <summary>Names of events and properties, as the services know them.</summary>
public static class Constants
{
    /// <summary>
    /// Flags joined by bits. To ask whether one service is among them, mask the value with that
    /// service's flag; comparing for equality fails as soon as two are set.
    /// </summary>
    public const ANALYTICS_TYPE DEFAULT_ANALYTICS_TYPE = ANALYTICS_TYPE.PIRWICK | ANALYTICS_TYPE.FACEBOOK | ANALYTICS_TYPE.FIREBASE;
    /// <summary>
    /// Not the same event as AEO_Events.SESSION, whose text is "AEO_SESS".
    /// </summary>
    public const string SESSION_EVENT = "session";
    /// <summary>
    /// FastlogDataBuilder writes "agreed_ad_targeting" and "agreed_tos" as texts of its own, so a
    /// change to these two constants doesn't reach its records.
    /// </summary>
    public const string AGREED_AD_TARGETING = "agreed_ad_targeting";
    public const string AGREED_TOS = "agreed_tos";
    public const string ACCOUNT_DELETION = "account_deletion";
    /// <summary>
    /// One name for all levels, so the level has to travel as a value. ConnectionStepLogHelper does
    /// it the other way and puts the number into the name, as in "enter_lv_7".
    /// </summary>
    public const string ENTER_LEVEL = "enter_level";
    public const string CLEARED_LEVEL = "cleared_level";
    /// <summary>
    /// This name and the next two are also fields that FastlogDataBuilder fills in for its records.
    /// An event parameter with the same name replaces the builder's value there.
    /// </summary>
    public const string VID = "vid";
    public const string IV = "iv";
    public const string V = "v";
    public const int MAX_FUNNEL_LEVEL = 5;

    /// <summary>Counts that tell how good the players are whom a campaign has brought.</summary>
    public static class AEO_Events
    {
        /// <summary>
        /// Has no counterpart in AEO_CV30_Events, unlike the other names of this class.
        /// </summary>
        public const string FIRSTDAY_PLAY_TIME = "AEO_SKAN";
        public const string PLAY_TIME = "AEO_PTIME";
        public const string SESSION = "AEO_SESS";
        public const string CLEAR_LEVEL = "AEO_LEVEL";
        public const string CONTINUE = "AEO_CONT";
        /// <summary>
        /// The texts are shorter than the identifiers and can't be derived from them: INTERSTITIAL
        /// is "AEO_INADS" and VIDEO is "AEO_RVADS". Search logs and reports for the text.
        /// </summary>
        public const string INTERSTITIAL = "AEO_INADS";
        public const string VIDEO = "AEO_RVADS";
        public const string PURCHASE = "AEO_PURCHASE";
        /// <summary>
        /// Gained and used coins are two counts with names of their own, so neither is a balance.
        /// </summary>
        public const string GAIN_COIN_PRICE = "AEO_GETC";
        public const string USE_COIN_PRICE = "AEO_USEC";
    }

    /// <summary>Logged when a count of `AEO_Events` passes a bound within the player's first day.</summary>
    public static class AEO_CV30_Events
    {
        /// <summary>
        /// Joined to the base names at compile time, so the results are constants too and may stand
        /// in case labels and attributes.
        /// </summary>
        const string End = "_CV30";
        /// <summary>
        /// Built from the base name, here "AEO_PTIME" + "_CV30" = "AEO_PTIME_CV30". A change to a
        /// text in AEO_Events therefore changes the name here as well.
        /// </summary>
        public const string PLAY_TIME = AEO_Events.PLAY_TIME + End;
        public const string SESSION = AEO_Events.SESSION + End;
        public const string CLEAR_LEVEL = AEO_Events.CLEAR_LEVEL + End;
        public const string CONTINUE = AEO_Events.CONTINUE + End;
        public const string INTERSTITIAL = AEO_Events.INTERSTITIAL + End;
        public const string VIDEO = AEO_Events.VIDEO + End;
        public const string PURCHASE = AEO_Events.PURCHASE + End;
        public const string GAIN_COIN_PRICE = AEO_Events.GAIN_COIN_PRICE + End;
        public const string USE_COIN_PRICE = AEO_Events.USE_COIN_PRICE + End;
    }

    public static class IAP_Events
    {
        /// <summary>
        /// PURCHASE stands apart, as it has no prefix and equals FirRecommendEvents.PURCHASE. The
        /// two can't both be case labels of one switch, and a receiver can't tell by the name which
        /// constant was used.
        /// </summary>
        public const string USE = "Harrowby_Use", BUY = "Harrowby_Buy", EARN = "Harrowby_Earn", PREPARE_STORE = "Harrowby_PrepareStore",
            PURCHASE = "purchase", RESTORE = "Harrowby_Restore", INITIALIZED = "IAPHelper_Initialized";
    }

    /// <summary>Names that the attribution service gives to events and their values.</summary>
    public static class AFInAppEvents
    {
        /// <summary>
        /// Names of events and names of their values share this class, and the type system doesn't
        /// keep them apart: LEVEL_ACHIEVED is an event, while LEVEL is a value that can go with it.
        /// </summary>
        public const string LEVEL_ACHIEVED = "af_level_achieved";
        public const string ADD_PAYMENT_INFO = "af_add_payment_info";
        public const string ADD_TO_CART = "af_add_to_cart";
        /// <summary>
        /// The text is the part that must match the service, and it isn't the identifier in lower
        /// case: here "wishlist" is one word, and SPENT_CREDIT is "af_spent_credits".
        /// </summary>
        public const string ADD_TO_WISH_LIST = "af_add_to_wishlist";
        public const string COMPLETE_REGISTRATION = "af_complete_registration";
        public const string TUTORIAL_COMPLETION = "af_tutorial_completion";
        public const string INITIATED_CHECKOUT = "af_initiated_checkout";
        public const string PURCHASE = "af_purchase";
        public const string RATE = "af_rate";
        public const string SEARCH = "af_search";
        public const string SPENT_CREDIT = "af_spent_credits";
        public const string ACHIEVEMENT_UNLOCKED = "af_achievement_unlocked";
        public const string CONTENT_VIEW = "af_content_view";
        public const string TRAVEL_BOOKING = "af_travel_booking";
        public const string SHARE = "af_share";
        public const string INVITE = "af_invite";
        public const string LOGIN = "af_login";
        public const string RE_ENGAGE = "af_re_engage";
        public const string UPDATE = "af_update";
        public const string OPENED_FROM_PUSH_NOTIFICATION = "af_opened_from_push_notification";
        public const string LOCATION_CHANGED = "af_location_changed";
        public const string LOCATION_COORDINATES = "af_location_coordinates";
        public const string ORDER_ID = "af_order_id";
        /// <summary>
        /// This and LEVEL3_CLEAR are separate events. Sending one doesn't imply the other, so a
        /// clear of level 3 that should count for both needs two calls.
        /// </summary>
        public const string LEVEL_CLEAR = "af_level_clear";
        public const string LEVEL3_CLEAR = "af_level3_clear";
        /// <summary>
        /// Has no "af_" in front, so code that picks out this group's names by their prefix would
        /// miss it.
        /// </summary>
        public const string IMPRESSION = "impression";
        public const string AD_CLICKED = "af_ad_clicked";
        public const string LEVEL = "af_level";
        public const string SCORE = "af_score";
        public const string SUCCESS = "af_success";
        public const string PRICE = "af_price";
        public const string CONTENT_TYPE = "af_content_type";
        public const string CONTENT_ID = "af_content_id";
        public const string CONTENT_LIST = "af_content_list";
        public const string CURRENCY = "af_currency";
        public const string QUANTITY = "af_quantity";
        public const string REGSITRATION_METHOD = "af_registration_method";
        public const string PAYMENT_INFO_AVAILIBLE = "af_payment_info_available";
        public const string MAX_RATING_VALUE = "af_max_rating_value";
        public const string RATING_VALUE = "af_rating_value";
        public const string SEARCH_STRING = "af_search_string";
        public const string DATE_A = "af_date_a";
        public const string DATE_B = "af_date_b";
        public const string DESTINATION_A = "af_destination_a";
        public const string DESTINATION_B = "af_destination_b";
        public const string DESCRIPTION = "af_description";
        public const string CLASS = "af_class";
        public const string EVENT_START = "af_event_start";
        public const string EVENT_END = "af_event_end";
        /// <summary>
        /// The texts for the two coordinates are cut short, "af_lat" and "af_long", unlike the
        /// identifiers.
        /// </summary>
        public const string LATITUDE = "af_lat";
        public const string LONGTITUDE = "af_long";
        public const string CUSTOMER_USER_ID = "af_customer_user_id";
        public const string VALIDATED = "af_validated";
        public const string REVENUE = "af_revenue";
        public const string RECEIPT_ID = "af_receipt_id";
        /// <summary>
        /// Numbered from 1 to 10, with no 0. A loop that builds these names from an index starting
        /// at 0 has to add 1.
        /// </summary>
        public const string PARAM_1 = "af_param_1";
        public const string PARAM_2 = "af_param_2";
        public const string PARAM_3 = "af_param_3";
        public const string PARAM_4 = "af_param_4";
        public const string PARAM_5 = "af_param_5";
        public const string PARAM_6 = "af_param_6";
        public const string PARAM_7 = "af_param_7";
        public const string PARAM_8 = "af_param_8";
        public const string PARAM_9 = "af_param_9";
        public const string PARAM_10 = "af_param_10";
        public const string TOTAL_CLEAR_COUNT = "af_total_clear_count";
        /// <summary>
        /// From here to DELAY the texts begin with "ad_" instead of "af_". They are general words
        /// such as "ad_type", so they can meet a parameter of the same name that an event already
        /// has.
        /// </summary>
        public const string TYPE = "ad_type";
        public const string NETWORK = "ad_network";
        public const string ZONE = "ad_zone";
        public const string STATUS = "ad_status";
        public const string DELAY = "ad_delay";
    }

    /// <summary>Names that the analytics service recommends.</summary>
    public static class FirRecommendEvents
    {
        /// <summary>
        /// These names work only in this exact spelling, lower case with underscores, as the
        /// service matches them letter by letter. Another spelling would arrive as an unrelated
        /// custom event.
        /// </summary>
        public const string AD_IMPRESSION = "ad_impression";
        public const string EARN_VIRTUAL_CURRENCY = "earn_virtual_currency";
        public const string JOIN_GROUP = "join_group";
        public const string LOGIN = "login";
        public const string PURCHASE = "purchase";
        public const string REFUND = "refund";
        public const string SEARCH = "search";
        public const string SELECT_CONTENT = "select_content";
        public const string SHARE = "share";
        public const string SIGN_UP = "sign_up";
        public const string SPEND_VIRTUAL_CURRENCY = "spend_virtual_currency";
        public const string TUTORIAL_BEGIN = "tutorial_begin";
        /// <summary>
        /// The attribution service's counterpart ends differently, "af_tutorial_completion", so one
        /// text can't be made from the other by adding a prefix.
        /// </summary>
        public const string TUTORIAL_COMPLETE = "tutorial_complete";
        public const string ADD_PAYMENT_INFO = "add_payment_info";
        public const string ADD_SHIPPING_INFO = "add_shipping_info";
        public const string ADD_TO_CART = "add_to_cart";
        public const string ADD_TO_WISHLIST = "add_to_wishlist";
        public const string BEGIN_CHECKOUT = "begin_checkout";
        public const string GENERATE_LEAD = "generate_lead";
        public const string REMOVE_FROM_CART = "remove_from_cart";
        public const string SELECT_ITEM = "select_item";
        public const string SELECT_PROMOTION = "select_promotion";
        public const string VIEW_CART = "view_cart";
        public const string VIEW_ITEM = "view_item";
        public const string VIEW_ITEM_LIST = "view_item_list";
        public const string VIEW_PROMOTION = "view_promotion";
        /// <summary>
        /// Distinct from ENTER_LEVEL and CLEARED_LEVEL of the outer class, so logging "enter_level"
        /// doesn't count as a "level_start".
        /// </summary>
        public const string LEVEL_END = "level_end";
        public const string LEVEL_START = "level_start";
        public const string LEVEL_UP = "level_up";
        public const string POST_SCORE = "post_score";
        public const string UNLOCK_ACHIEVEMENT = "unlock_achievement";
    }
}
