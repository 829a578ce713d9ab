/*
 * Sends DevTools protocol commands to a window through the `driveWindowChannel` request and builds
 * the steps of a tool's action on them. Scripts and mouse events both go through `command`. An
 * action first runs `lead`, which shows the user the element, waits for his pause and looks the
 * element up again, and only then presses at the place of that second look. The abort signal is
 * checked between steps rather than inside a command, so one that was sent runs to its end.
 */
import type { Protocol } from "devtools-protocol";
import {
  type DrivableWindowRef,
  driveWindowChannel,
  userInputInjectionToken,
} from "#core/ai-tool-driving/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { drivingCuesInjectable, terminalPeekInjectable, toolPointerInjectable } from "./cues.ts";
import { type Found, findElement, isOutOfTheWay, type Search } from "./scripts.ts";

type Evaluated = Protocol.Runtime.EvaluateResponse;

const describeSearch = ({ selector, text }: Search) => {
  if (text === undefined) {
    return `matches "${selector}"`;
  }

  return selector === undefined
    ? `shows the text "${text}"`
    : `matching "${selector}" shows the text "${text}"`;
};

/** Lets a tool act in a window, by the commands of main. */
export const driveInjectable = make("drive-for-ai-tool", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const cues = di.inject(drivingCuesInjectable);
  const toolPointer = di.inject(toolPointerInjectable);
  const peek = di.inject(terminalPeekInjectable);
  const userInput = di.inject(userInputInjectionToken);

  /** A command that has begun ends, also when the user stops the tool meanwhile. */
  const command = <Answer>(window: DrivableWindowRef, method: string, params: object) =>
    request(driveWindowChannel, { window, method, params }) as Promise<Answer>;

  // The script travels as its source text, so it can use its arguments and the globals of the
  // page, but nothing from its own module. Arguments must survive JSON: `evaluate(window,
  // findElement, { text: "Save" }, false)` ends in `(...[{"text":"Save"},false])`.
  const evaluate = async <Arguments extends readonly unknown[], Result>(
    window: DrivableWindowRef,
    script: (...args: Arguments) => Result,
    ...args: Arguments
  ): Promise<Awaited<Result>> => {
    const { result, exceptionDetails } = await command<Evaluated>(window, "Runtime.evaluate", {
      expression: `(${script})(...${JSON.stringify(args)})`,
      awaitPromise: true,
      returnByValue: true,
    });

    if (exceptionDetails) {
      const { exception, text } = exceptionDetails;
      // Keeps the first line alone, since the description of a thrown error goes on with its
      // stack.
      throw new Error((exception?.description ?? text).split("\n", 1).join());
    }

    return result.value;
  };

  const find = (window: DrivableWindowRef, search: Search) =>
    evaluate(window, findElement, search, false);

  const findToShow = async (window: DrivableWindowRef, search: Search): Promise<Found> => {
    const found = await evaluate(window, findElement, search, true);

    if (!found) {
      throw new Error(`No visible element ${describeSearch(search)}.`);
    }

    return found;
  };

  const mouse = (
    window: DrivableWindowRef,
    type: "mouseMoved" | "mousePressed" | "mouseReleased" | "mouseWheel",
    { x, y }: { readonly x: number; readonly y: number },
    more: object = { button: "left", clickCount: 1 },
  ) => command(window, "Input.dispatchMouseEvent", { type, x, y, ...more });

  /** Leads the user's eyes to an element. It may have moved or gone until they are there. */
  const lead = async (
    window: DrivableWindowRef,
    search: Search,
    signal: AbortSignal,
    fast?: boolean,
  ) => {
    // Fails before any cue moves when nothing visible matches.
    const seen = await findToShow(window, search);
    await cues.moveTo(window, seen, seen.rectangle, signal, { fast });
    await userInput.untilPause(signal);
    signal.throwIfAborted();

    // The glide and the pause take time, so the first rectangle may be stale. Callers get the
    // fresh one, or an error when the element has gone meanwhile.
    return findToShow(window, search);
  };

  /** The window knows by then that what it hears is not of the user. */
  const whilePressing = (
    window: DrivableWindowRef,
    signal: AbortSignal,
    press: () => Promise<unknown>,
  ) =>
    toolPointer.whilePressing(window, async () => {
      await evaluate(window, isOutOfTheWay, "data-tool-pressing");
      // The round trip to the page leaves time for a stop, and after this check the press begins.
      signal.throwIfAborted();
      await press();
    });

  return {
    command,
    evaluate,
    find,
    lead,
    mouse,
    whilePressing,

    click: async (
      window: DrivableWindowRef,
      search: Search,
      signal: AbortSignal,
      fast?: boolean,
    ): Promise<Found> => {
      const found = await lead(window, search, signal, fast);

      // Checked before the mouse moves at all, so a covered element costs no stray hover or click.
      if (found.coveredBy) {
        const { tag, text } = found.coveredBy;
        throw new Error(
          `A click there would reach something else that lies above it: ${tag} "${text.trim()}". Close or move that first.`,
        );
      }

      await peek.whileUntouchable(async () => {
        toolPointer.movesTo(window, found.x, found.y);
        await evaluate(window, isOutOfTheWay, "data-untouchable");
        signal.throwIfAborted();
        // Goes ahead of the press, so that the page has its hover state by then.
        await mouse(window, "mouseMoved", found);

        await whilePressing(window, signal, async () => {
          try {
            await mouse(window, "mousePressed", found);
            cues.pressed(window, found);
          } finally {
            // Whatever has happened, the user gets his mouse back with its button up.
            await mouse(window, "mouseReleased", found);
          }
        });
      });

      return found;
    },
  };
});
