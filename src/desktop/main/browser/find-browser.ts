/*
 * Picks the program that draws the windows: the configured one as it stands, else the first
 * executable candidate, else an error that tells what to install.
 */
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

const names = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
  "brave-browser",
];

const isExecutable = (path: string) => {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/** The Chromium-family browser that draws the windows: the setting OSTREL_BROWSER, else the first on PATH. */
export const findBrowser = (environment = process.env): string => {
  if (environment.OSTREL_BROWSER) {
    return environment.OSTREL_BROWSER;
  }

  // Names count before folders: "chromium" in the last folder of PATH wins over "google-chrome" in
  // the first.
  const folders = (environment.PATH ?? "").split(delimiter);
  const found = names
    .flatMap((name) => folders.map((folder) => join(folder, name)))
    .find(isExecutable);

  if (!found) {
    throw new Error(
      'Ostrel needs Chromium to draw its windows: install the package "chromium", or set OSTREL_BROWSER to the path of a Chromium-family browser.',
    );
  }

  return found;
};
