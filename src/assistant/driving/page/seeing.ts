/*
 * Gives a driver three ways to look at a window without acting on it: a picture in a file, its
 * texts, and a wait until something shows or is gone. Each `drive` takes the container first and
 * then the driver's input along with the window in question. Texts are read by a function of
 * scripts.ts that runs in the driven window and hands back plain data, while the picture comes
 * from a browser command. Wrong input and failed looks are thrown as errors, worded for whoever
 * called.
 */
import type { Protocol } from "devtools-protocol";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  closeInjectable,
  openInjectable,
  writeInjectable,
} from "#storage/file-system/contracts.ts";
import { elementDescription, toSearch } from "./click.ts";
import { drivingCuesInjectable, terminalPeekInjectable } from "./cues.ts";
import { getDrivingFunctionBunch } from "./declare-driving-function.ts";
import { driveInjectable } from "./drive.ts";
import { isOutOfTheWay, readScreen, type Search } from "./scripts.ts";

export const screenshotFunction = getDrivingFunctionBunch({
  kind: "screenshot",
  description:
    "Writes a picture of what a window of Ostrel shows now to a new PNG file, for you to look at.",
  inputDescription:
    "`path` (string): the absolute path of the file, which ends in .png. There must be no such file yet.",
  outputDescription: "`path` (string): the file.",
  drive:
    (di) =>
    async ({ path }: { readonly path?: string }, { window }) => {
      // Checked before anything is hidden or drawn. `/tmp/a.png`, `C:\a.PNG` and a path that
      // starts with two backslashes pass; `shots/a.png` doesn't, since it would depend on the
      // directory the application happens to run in.
      if (!path || !/^(?:\/|[a-z]:[\\/]|\\\\).*\.png$/i.test(path)) {
        throw new Error("Give the absolute `path` of a new file that ends in .png.");
      }

      const { command, evaluate } = di.inject(driveInjectable);
      const { data } = await di.inject(terminalPeekInjectable).whileUnseen(async () => {
        // The attribute has to reach the page before the picture is taken, so this looks for it
        // every 5 ms, for about a second. The answer isn't used: after that second the picture is
        // taken anyway.
        await evaluate(window, isOutOfTheWay, "data-unseen");

        return command<Protocol.Page.CaptureScreenshotResponse>(window, "Page.captureScreenshot", {
          format: "png",
        });
      });

      // Never over a file of the user, whatever the tool has been told.
      const file = unwrapResult(await di.inject(openInjectable)(path, { flags: "wx" }));

      // The picture arrives as base64. `atob` gives one character for each byte, with codes from 0
      // to 255, so the codes are the bytes of the file.
      try {
        unwrapResult(
          await di.inject(writeInjectable)(
            file,
            Uint8Array.from(atob(data), (character) => character.charCodeAt(0)),
          ),
        );
      } finally {
        // Runs after a failed write too, so that no handle stays open.
        await di.inject(closeInjectable)(file);
      }

      return { path };
    },
});

export const readScreenFunction = getDrivingFunctionBunch({
  kind: "read-screen",
  description:
    "Reads the texts that a window of Ostrel shows now, but for those in terminals. It tells you more quickly than a screenshot where you are and what there is to click.",
  inputDescription:
    "`selector` (string, optional): a CSS selector of the part to read, all of the window unless given.",
  outputDescription: "`text` (string). Fails when nothing matches the selector.",
  drive:
    (di) =>
    async ({ selector }: { readonly selector?: string }, { window }) => {
      const text = await di.inject(driveInjectable).evaluate(window, readScreen, selector);

      // Asks for the type, not for a value that counts as true: a part that shows no text gives an
      // empty string, which is a good answer. It is undefined when no element matches.
      if (typeof text !== "string") {
        throw new Error(`No element matches "${selector}".`);
      }

      return { text };
    },
});

/**
 * In milliseconds, unlike the limit below, which is in seconds.
 */
const timeBetweenLooks = 200;
const longestWait = 60;

export const waitForFunction = getDrivingFunctionBunch({
  kind: "wait-for",
  description:
    "Waits until a window of Ostrel shows an element, as a list that still loads, or until it no longer does.",
  inputDescription: `${elementDescription} \`gone\` (boolean, optional): waits until nothing visible matches. \`seconds\` (number, optional): the longest wait, 10 unless given, and ${longestWait} at most.`,
  outputDescription: "Nothing. Fails when the time is over.",
  drive:
    (di) =>
    async (
      input: Search & { readonly gone?: boolean; readonly seconds?: number },
      { window, signal },
    ) => {
      const search = toSearch(input);
      const { gone = false, seconds = 10 } = input;

      if (!search) {
        throw new Error("Name what to wait for: its visible `text`, or a CSS `selector`.");
      }

      const { find } = di.inject(driveInjectable);
      const named = search.text ?? search.selector;
      di.inject(drivingCuesInjectable).say(`Waiting for "${named}"`);
      // A wish for 300 seconds becomes 60, so `end` is 60,000 ms from now.
      const end = performance.now() + Math.min(seconds, longestWait) * 1000;

      // Goes on while both are equal: without `gone` as long as nothing is found, with it as long
      // as something still is. The clock is asked only after a look in vain, so even 0 seconds
      // allow one look, and what appears during the last pause still counts.
      while (Boolean(await find(window, search)) === gone) {
        if (performance.now() > end) {
          throw new Error(`"${named}" ${gone ? "still shows" : "does not show"}.`);
        }

        await di.inject(delayInjectionToken)(timeBetweenLooks, signal);
        // Ends the wait when the turn was stopped during the pause, before the window is looked at
        // again.
        signal.throwIfAborted();
      }
    },
});
