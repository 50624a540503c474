"""Draws the rooms that players decorate, and writes their scenes. Places and prices are in content/rooms, the drawings in rooms/
beside this file. rooms-preview.py draws a whole room in seconds."""
import os, shutil, sys
from concurrent.futures import ProcessPoolExecutor

HERE = os.path.dirname(os.path.abspath(__file__))
READS = ['content/rooms', 'content/art/town', 'tools/art/rooms']


def make(folder, jobs):
    sys.path.insert(0, HERE)
    from rooms import files

    shutil.rmtree(folder, ignore_errors=True)
    with ProcessPoolExecutor(min(jobs, 4)) as pool:
        rooms = [file[:-5] for file in os.listdir(os.path.join(HERE, '..', '..', 'content', 'rooms'))]
        for done in [pool.submit(files.make_room, folder, name) for name in rooms] + [pool.submit(files.make_pictures, folder)]:
            done.result()
