/*
 * Offers tools scrolling, the list of windows and a way to say that they are done. Scrolling leads
 * the user's eyes to the element first, as a click does, and then turns the wheel at its place.
 * The listed windows are the references that the driving functions act on. Concluding hands the
 * call to the driving turns.
 */
import { openDrivableWindowsChannel } from "#core/ai-tool-driving/contracts.ts";
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { drivingIsOnInjectionToken, drivingTurnsInjectionToken } from "../contracts.ts";
import { elementDescription, toSearch } from "./click.ts";
import { terminalPeekInjectable } from "./cues.ts";
import { getDrivingFunctionBunch } from "./declare-driving-function.ts";
import { driveInjectable } from "./drive.ts";
import type { Search } from "./scripts.ts";

export const scrollFunction = getDrivingFunctionBunch({
  kind: "scroll",
  description:
    "Turns the mouse wheel above an element in a window of Ostrel, to see more of a list or a panel.",
  inputDescription: `${elementDescription} \`by\` (number): so many pixels down, or up when it is negative.`,
  outputDescription: "Nothing. Fails when nothing visible matches.",
  drive:
    (di) =>
    async (input: Search & { readonly by?: number }, { window, signal }) => {
      const search = toSearch(input);

      // Zero is refused as well as a missing number, since it would scroll nothing.
      if (!search || !input.by) {
        throw new Error("Name the element to scroll, and `by` how many pixels.");
      }

      const { lead, mouse } = di.inject(driveInjectable);
      // Asks for the fast glide, and returns the place found after it, so the wheel turns where
      // the element is now.
      const found = await lead(window, search, signal, true);
      // Keeps the peeked terminal from catching the wheel. A `by` of 300 goes down by 300 pixels,
      // one of -300 up.
      await di
        .inject(terminalPeekInjectable)
        .whileUntouchable(() =>
          mouse(window, "mouseWheel", found, { deltaX: 0, deltaY: input.by }),
        );
    },
});

export const listWindowsFunction = getDrivingFunctionBunch({
  kind: "list-windows",
  description: "Lists the open windows of Ostrel, each as the other functions take it.",
  inputDescription: "",
  outputDescription: "`windows`: each with its `window` (object) and its `title` (string).",
  drive: (di) => async () => {
    const windows = await di.inject(requestFromChannelInjectionToken)(openDrivableWindowsChannel);

    // The reference is renamed to `window`, the name under which tools pass it back.
    return { windows: windows.map(({ ref: window, title }) => ({ window, title })) };
  },
});

/**
 * Built without the driving helper of its neighbours, so it gets the call itself instead of a
 * window and a signal.
 */
export const concludeDrivingFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<{ readonly message?: string } | undefined>()("conclude-driving"),
  offeredIn: "every-conversation",
  offeredWhile: {
    consumptions: [drivingIsOnInjectionToken],
    instantiate: (di) => () => di.inject(drivingIsOnInjectionToken)(),
  },
  description:
    "Says that you are done with the windows of Ostrel, so that the user knows, and others who wait can go on. Call it last.",
  inputDescription: "`message` (string, optional): what the user should know now, in one line.",
  outputDescription: "Nothing.",
  invoke: {
    consumptions: [drivingTurnsInjectionToken],
    // The input may be missing altogether, as the message is optional.
    instantiate: (di) => () => async (input, call) =>
      di.inject(drivingTurnsInjectionToken)().conclude(call, input?.message),
  },
});
