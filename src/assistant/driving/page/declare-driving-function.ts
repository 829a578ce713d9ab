/*
 * Turns a description and a `drive` function into a function that AI tools can call in every
 * conversation while driving is on. Each call runs as part of a turn, which supplies the signal
 * that stops it. Within the turn the window is read from the input and shown to the user along
 * with the reason, and then the action itself runs. Window, reason and speed are handled here for
 * all such functions, so each of them declares only its own input.
 */
import type { DrivableWindowRef } from "#core/ai-tool-driving/contracts.ts";
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { drivingIsOnInjectionToken, drivingTurnsInjectionToken } from "../contracts.ts";
import { drivingCuesInjectable } from "./cues.ts";

/**
 * The window is unknown because a tool writes it freely. `toWindow` checks it before use.
 */
type SharedInput = {
  readonly window?: unknown;
  readonly why?: string;
  readonly fast?: boolean;
};

export type Driving = {
  readonly window: DrivableWindowRef;
  readonly signal: AbortSignal;
  readonly fast: boolean | undefined;
};

const sharedDescription = `\`window\` (object, optional): the window to act in, as list-windows gives it; the application window unless given. \`why\` (string): what you do, in a few words, which the user sees meanwhile. \`fast\` (boolean, optional): skips the pauses in which the user could follow.`;

const text = { type: "string" };
const number = { type: "number" };
const yesOrNo = { type: "boolean" };

/** Of all these functions: what they call the same is of the same type. */
const inputSchema = {
  properties: {
    ...{ text, selector: text, key: text, path: text, why: text },
    ...{ by: number, seconds: number, fast: yesOrNo, gone: yesOrNo },
  },
};

/**
 * A missing window means that of the application, but a malformed one fails: falling back there
 * would make the tool act in a window it didn't mean. The result is built anew, so further
 * properties of the input are left behind.
 */
const toWindow = (window: unknown): DrivableWindowRef => {
  if (window === undefined || window === null) {
    return { kind: "application" };
  }

  if (isObject(window) && hasStringProperty(window, "kind")) {
    if (window.kind === "application") {
      return { kind: "application" };
    }

    if (
      window.kind === "sub-window" &&
      hasStringProperty(window, "kindId") &&
      hasStringProperty(window, "id")
    ) {
      return { kind: "sub-window", kindId: window.kindId, id: window.id };
    }
  }

  throw new Error("Give the `window` as list-windows does.");
};

/** Declares what a tool may do in a window, while it is its turn and the user lets it. */
export const getDrivingFunctionBunch = <Input, Output>({
  kind,
  inputDescription,
  drive,
  ...texts
}: {
  readonly kind: string;
  readonly description: string;
  readonly inputDescription: string;
  readonly outputDescription: string;
  readonly drive: (di: Di) => (input: Input, driving: Driving) => Promise<Output>;
}) => {
  // `drive` takes the container first, so injecting the action gives the function that takes the
  // input and the driving.
  const action = getInjectable({ id: `driving-function-${kind}`, instantiate: drive });

  const offer = getAskAiFunctionInjectableBunch({
    ...texts,
    kind: getAskAiFunctionKind<(Input & SharedInput) | undefined, Output>()(kind),
    inputDescription: `${inputDescription} ${sharedDescription}`.trim(),
    inputSchema,
    offeredIn: "every-conversation",
    offeredWhile: {
      consumptions: [drivingIsOnInjectionToken],
      instantiate: (di) => () => di.inject(drivingIsOnInjectionToken)(),
    },
    invoke: {
      consumptions: [drivingTurnsInjectionToken],
      instantiate: (di) => () => (input, call) =>
        di
          .inject(drivingTurnsInjectionToken)()
          .run(call, async (signal) => {
            // A tool may call without any input. An empty object lets the action complain about
            // what is missing in its own words.
            const given = (input ?? {}) as Input & SharedInput;
            // Comes before the cues, so a window that can't be read fails without a sign on the
            // screen.
            const window = toWindow(given.window);
            const cues = di.inject(drivingCuesInjectable)();
            // Has to happen inside the turn, since cues are stored with the turn that is current
            // when they are set.
            cues.actIn(window);
            cues.explain(given.why);

            return di.inject(action)()(given, {
              window,
              signal,
              fast: given.fast,
            });
          }),
    },
  });

  return getInjectableBunch({ action, offer });
};
