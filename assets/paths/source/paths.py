"""Writes the paths along which coins and stars fly: samples along the way, offsets across it, and sizes.

python3 paths.py
"""
import math, pathlib, struct

SAMPLES, LENGTH = 60, 10.0


def text(s): b = s.encode(); return bytes([len(b)]) + b


def floats(number, values): return b'\x0f' + struct.pack('<iiB', number, len(values), 11) + struct.pack(f'<{len(values)}f', *values)


def write(name, up, right, scale):
    """One object of the binary object format: header, library, class, its values, its arrays, end."""
    members = ['vertexCount', 'rank', 'Length', 'saveObjectsPosition', 'up', 'right', 'scale']
    out = b'\x00' + struct.pack('<iiii', 1, -1, 1, 0) + b'\x0c' + struct.pack('<i', 2) + text('Glintmoor')
    out += b'\x05' + struct.pack('<i', 1) + text('TrackerInfo') + struct.pack('<i', len(members)) + b''.join(map(text, members))
    # Two whole numbers, a float, an array of a class, three arrays of floats.
    out += bytes([0, 0, 0, 4, 7, 7, 7]) + bytes([8, 8, 11]) + text('Point3[]') + struct.pack('<i', 2) + bytes([11, 11, 11]) + struct.pack('<i', 2)
    out += struct.pack('<iif', len(up), 0, LENGTH) + b'\x0a'
    out += b''.join(b'\x09' + struct.pack('<i', i) for i in (3, 4, 5)) + floats(3, up) + floats(4, right) + floats(5, scale) + b'\x0b'
    (pathlib.Path(__file__).parent.parent / 'ObjectTracker' / 'TrackerBinary' / f'{name}.bin').write_bytes(out)


def ease(t): return t * t * (3 - 2 * t)


if __name__ == '__main__':
    ts = [i / (SAMPLES - 1) for i in range(SAMPLES)]
    # A hop out of the bank, a wide bend, and straight home.
    write('coinbank', [LENGTH * (ease(t) - .12 * math.sin(math.pi * min(1, t * 3))) for t in ts], [2.2 * math.sin(math.pi * t) * (1 - .4 * t) for t in ts], [.6 + .6 * math.sin(math.pi * t) + .4 * t for t in ts])
