/*
 * Checks how named folders follow from each other and from the user's own list. Each test works in
 * a temporary home and passes its own environment, so the real user's settings don't count.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { createNamedFolders, type FolderName } from "./named-folders.ts";

let home: string;

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), "named-folders-"));
});

afterEach(() => {
  rmSync(home, { recursive: true });
});

it("moves what lies below a folder along with it, unless that was set itself", () => {
  // A relative XDG_CONFIG_HOME is ignored, which is why .config in the home is expected.
  const folders = createNamedFolders("Ostrel", { HOME: home, XDG_CONFIG_HOME: "not/absolute" });
  const get = (...names: FolderName[]) => names.map(folders.get);
  expect(get("userData", "logs")).toEqual([
    join(home, ".config/Ostrel"),
    join(home, ".config/Ostrel/logs"),
  ]);

  // Set before its parents move, this one has to stay at "/crashes" through both changes below.
  folders.set("crashDumps", "/crashes");
  folders.set("appData", "/data");
  expect(get("userData", "sessionData")).toEqual(["/data/Ostrel", "/data/Ostrel"]);

  folders.set("userData", "/mine");
  expect(get("sessionData", "logs", "crashDumps", "appData")).toEqual([
    "/mine",
    "/mine/logs",
    "/crashes",
    "/data",
  ]);
  expect(() => folders.set("userData", "mine")).toThrow("absolute");
});

it("finds the personal folders by the names the user gave them", () => {
  const config = join(home, "settings");
  const folders = createNamedFolders("Ostrel", { HOME: home, XDG_CONFIG_HOME: config });
  // The list doesn't exist yet, so the usual name applies. The same object finds the new names
  // later, because it reads the list at each call.
  expect(folders.get("downloads")).toBe(join(home, "Downloads"));

  mkdirSync(config);
  writeFileSync(
    join(config, "user-dirs.dirs"),
    [
      '#XDG_MUSIC_DIR="/old"',
      'XDG_DESKTOP_DIR="$HOME/"',
      'XDG_DOWNLOAD_DIR="$HOME/Geladenes \\"Zeug\\""',
      'XDG_VIDEOS_DIR="/films"',
      'XDG_PICTURES_DIR="relative"',
    ].join("\n"),
  );

  const names = ["music", "desktop", "downloads", "videos", "pictures"] as const;
  // The line for music is a comment and the one for pictures is relative, so both fall back to the
  // usual names. "$HOME/" becomes the home without its last slash.
  expect(names.map(folders.get)).toEqual([
    join(home, "Music"),
    home,
    join(home, 'Geladenes "Zeug"'),
    "/films",
    join(home, "Pictures"),
  ]);
});
