/*
 * Gathers all that the driving indicator shows into one computed value for each window, and
 * carries out what the user chooses there. The state lives in the application window, where the
 * view is put together from turns, cues, conclusion, way back and pace. A sub-window follows its
 * view over a channel and sends its actions back as requests, so both kinds of window get a model
 * of the same shape. An action returns no new view: it changes the state, and the views follow
 * from that.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import {
  aiToolDrivingGuidesShownInjectionToken,
  type DrivableWindowRef,
  userInputInjectionToken,
} from "#core/ai-tool-driving/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { applicationWindowOnly, subWindowOnly } from "#core/container/window-only.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { toSubWindowRef } from "#shell/sub-windows/contracts.ts";
import {
  applicationWindowId,
  computedChannelOfWindowInjectionToken,
  getWindowComputedChannelProviderInjectableBunch,
  getWindowRequestListenerInjectableBunch,
  isApplicationWindow,
  requestFromWindowInjectionToken,
  type WindowId,
} from "#shell/window-messaging/contracts.ts";
import { showTerminalInjectionToken } from "#terminal/general-terminals/contracts.ts";
import { effectiveAiToolDisplayNameInjectionToken } from "#workspace/ai-tools/contracts.ts";
import {
  type DrivingTurn,
  drivingTurnsInjectionToken,
  type InWindow,
  type Point,
} from "../contracts.ts";
import { isSameDrivableWindow } from "../drivable-windows.ts";
import { drivingPaceInjectable } from "../preferences.ts";
import type { Conclusion } from "../turns.ts";
import { drivingConclusionInjectable } from "./conclusion.ts";
import {
  drivingCuesInjectable,
  type PointerCue,
  type PressCue,
  type TargetCue,
  terminalPeekInjectable,
  toolPointerInjectable,
} from "./cues.ts";
import { letSessionGoOnInjectable, terminalSessionOfInjectable } from "./turns.ts";
import { wayBackInjectable } from "./way-back.ts";

/** The state of whoever drives, as one window shows it. */
export type DrivingView = {
  /**
   * Missing while nobody has a turn. The view crosses to sub-windows, so it holds plain values and
   * not the turn itself.
   */
  readonly driving?:
    | {
        readonly toolName: string;
        /**
         * True when the turn has an MCP client, whose own name `toolName` then is.
         */
        readonly overMcp: boolean;
        /** How many others wait. */
        readonly waiting: number;
        /**
         * Stands at 1 as long as the preference has no value at hand.
         */
        readonly pace: number;
        /**
         * Holds for one turn only: the next is another object, so its indicator shows again.
         */
        readonly dismissed: boolean;
        /** Whether it is busy with this window, and not another. */
        readonly isHere: boolean;
      }
    | undefined;
  /** How it ended, while there is anything to say or to do about it. */
  readonly over?: Pick<Conclusion, "by" | "message"> | undefined;
  /** The terminal of the conversation that the driver belongs to. */
  readonly peekedSession?: string | undefined;
  /**
   * Given only during a turn, or while its end is still shown.
   */
  readonly wayBack?: { readonly reachable: boolean } | undefined;
  /**
   * Follows the same state as `peek.unseen`, so the two are always equal.
   */
  readonly hidden: boolean;
  readonly guidesShown: boolean;
  /**
   * Pointer, target and press are there only when they belong to this window. The caption is tied
   * to none and reaches all of them.
   */
  readonly cues: {
    readonly pointer?: PointerCue | undefined;
    readonly target?: TargetCue | undefined;
    readonly press?: PressCue | undefined;
    readonly caption?: string | undefined;
  };
  /**
   * Whether the tool is pressing in this very window; a press in another leaves it false.
   */
  readonly toolPressing: boolean;
  readonly toolPointer?: Point | undefined;
  readonly peek: { readonly unseen: boolean; readonly untouchable: boolean };
};

/**
 * Sent from sub-windows as a request, so each kind carries only plain data. A `uiOrigin` does more
 * than inform: its presence is what has an action told to telemetry.
 */
type DrivingAction =
  | { readonly kind: "stop" | "return"; readonly uiOrigin: string }
  /** He presses a key or his mouse, wherever it is. */
  | { readonly kind: "notice-user" }
  /** He goes on with his own work. */
  | { readonly kind: "take-over" }
  /** He has told the tool of a terminal what to do next. */
  | { readonly kind: "let-go-on"; readonly sessionId: string }
  | { readonly kind: "dismiss" }
  | { readonly kind: "choose-pace"; readonly times: number }
  | { readonly kind: "go-to-terminal"; readonly sessionId: string };

/** Carries out what the user chooses on the indicator, in whatever window. */
export type PerformDrivingAction = (action: DrivingAction) => void;

/**
 * Stands in for an empty name as well as for a missing one.
 */
const nameOfUnnamedClient = "An AI tool";

/** The name of whoever drives, as texts call him. */
export const nameOfDriverInjectable = make("name-of-ai-tool-driver", (di) => {
  const toolName = asReactive(di.inject(effectiveAiToolDisplayNameInjectionToken));

  // A client is called by its own name and never by that of the configured AI tool. `||` rather
  // than `??` lets an empty name fall through to the general one.
  return ({ mcpClient }: DrivingTurn): string =>
    (mcpClient ? mcpClient.name : toolName.get()?.get()) || nameOfUnnamedClient;
});

/** The turn whose indicator the user doesn't want to see. */
export const dismissedTurnInjectable = make("dismissed-ai-tool-driving-turn", () =>
  observable.box<DrivingTurn | undefined>(undefined, { deep: false }),
);

/**
 * The key is a text, since two refs to the same window are different objects and would each get a
 * view of their own. Keys have to come from `getKeyOfDrivableWindow`, because the same ref with
 * its properties in another order would be another text.
 */
export const drivingViewOfWindow = getInjectable({
  id: "driving-view-of-window",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, windowKey: string): IComputedValue<DrivingView> => {
    const window: DrivableWindowRef = JSON.parse(windowKey);
    const turns = di.inject(drivingTurnsInjectionToken);
    const cues = di.inject(drivingCuesInjectable);
    const toolPointer = di.inject(toolPointerInjectable);
    const peek = di.inject(terminalPeekInjectable);
    const guidesShown = di.inject(aiToolDrivingGuidesShownInjectionToken);
    const pace = di.inject(drivingPaceInjectable);
    const { concluded } = di.inject(drivingConclusionInjectable);
    const { wayBack } = di.inject(wayBackInjectable);
    const getName = di.inject(nameOfDriverInjectable);
    const terminalSessionOf = di.inject(terminalSessionOfInjectable);
    const dismissed = di.inject(dismissedTurnInjectable);
    // There is one set of cues for all windows, and this lets through only what belongs to the
    // window of this view.
    const ofThisWindow = <Cue extends InWindow>(cue: Cue | undefined) =>
      cue && isSameDrivableWindow(cue.window, window) ? cue : undefined;

    return computed(() => {
      const turn = turns.current.get();
      // A running turn outranks whatever the last one left to say.
      const conclusion = turn ? undefined : concluded.get();
      const held = wayBack.get();
      // An end without a message is worth showing only while there is a way back. A turn that
      // ended silently with nothing held gives undefined, and so nothing to show.
      const over = conclusion && (held || conclusion.message) ? conclusion : undefined;
      // Turn and conclusion both carry the conversation, so its terminal can still be peeked at
      // after the turn, for as long as the end is shown.
      const { conversation } = turn ?? over ?? {};
      const pointer = ofThisWindow(toolPointer.at.get());
      const pressingIn = toolPointer.pressingIn.get();
      // Only a window, not a cue, so it is wrapped as one below to go through the same comparison.
      const drivenWindow = cues.window.get();

      return {
        driving: turn && {
          toolName: getName(turn),
          overMcp: turn.mcpClient !== undefined,
          waiting: turns.waiting.get(),
          pace: pace.reactive.current()?.get() ?? 1,
          dismissed: dismissed.get() === turn,
          isHere: ofThisWindow(drivenWindow && { window: drivenWindow }) !== undefined,
        },
        over: over && { by: over.by, message: over.message },
        peekedSession: conversation && terminalSessionOf(conversation),
        wayBack: turn || over ? held : undefined,
        hidden: peek.unseen.get(),
        guidesShown: guidesShown.get(),
        cues: {
          pointer: ofThisWindow(cues.pointer.get()),
          target: ofThisWindow(cues.target.get()),
          press: ofThisWindow(cues.press.get()),
          caption: cues.caption.get(),
        },
        toolPressing: pressingIn !== undefined && isSameDrivableWindow(pressingIn, window),
        toolPointer: pointer && { x: pointer.x, y: pointer.y },
        peek: { unseen: peek.unseen.get(), untouchable: peek.untouchable.get() },
      };
    });
  },
});

export const performDrivingActionInjectable = make(
  "perform-ai-tool-driving-action",
  (di): PerformDrivingAction => {
    const turns = di.inject(drivingTurnsInjectionToken);
    const { dismiss } = di.inject(drivingConclusionInjectable);
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    const perform = async (action: DrivingAction) => {
      switch (action.kind) {
        // Both end the turn in the same way. They differ in that a stop carries its origin and is
        // told to telemetry, whereas taking over goes by without it.
        case "stop":
        case "take-over":
          return turns.stop();
        case "notice-user":
          return di.inject(userInputInjectionToken).notice();
        case "let-go-on":
          return di.inject(letSessionGoOnInjectable)(action.sessionId);
        case "return":
          // The driver is stopped before the way back is taken, so that the two don't move the
          // window against each other.
          turns.stop();
          // Awaited so that the conclusion goes only after this has worked. If it throws, the
          // conclusion stays, and with it the chance to try again.
          await di.inject(wayBackInjectable).goBack();

          return dismiss();
        case "dismiss":
          // With no turn running this sets undefined, and the conclusion is all that is dismissed.
          runInAction(() => di.inject(dismissedTurnInjectable).set(turns.current.get()));

          return dismiss();
        case "choose-pace": {
          // The preference may not have been loaded yet, and there is nothing to set until it is.
          // The change then needs an action of its own, as it comes after an `await`.
          const pace = await di.inject(drivingPaceInjectable).promise();

          return runInAction(() => pace.set(action.times));
        }
        case "go-to-terminal":
          // Showing the terminal changes what the window shows, so whoever drives there has to
          // stop first.
          turns.stop();

          return di.inject(showTerminalInjectionToken)(action.sessionId);
      }
    };

    return async (action) => {
      // Tells `stop` and `return` from the rest by the property itself. It comes before the
      // action, so a choice that fails is counted too.
      if ("uiOrigin" in action) {
        tellTelemetry({
          name: "orvex",
          action: `${action.kind}-ai-tool-driving`,
          userInteraction: true,
          params: { uiOrigin: action.uiOrigin },
        });
      }

      try {
        // Without the `await` a rejection would slip past the `catch`. Callers see an action as
        // returning nothing and don't wait for it, so a failure has to end here, as a
        // notification.
        await perform(action);
      } catch (error) {
        di.inject(showErrorNotificationInjectionToken)(formatUnknownError(error));
      }
    };
  },
);

// Sub-windows show and do the same by way of the application window.

const drivingViewChannel = getComputedChannel<DrivingView>("ai-tool-driving-view");
const performDrivingActionChannel = getRequestChannel<DrivingAction>(
  "perform-ai-tool-driving-action",
);

/**
 * The application window gives `{"kind":"application"}`. A sub-window gives its kind followed by
 * the parts of its ref, built here alone and so in the same order each time.
 */
const getKeyOfDrivableWindow = (window: WindowId) => {
  const ref: DrivableWindowRef = isApplicationWindow(window)
    ? { kind: "application" }
    : { kind: "sub-window", ...toSubWindowRef(window) };

  return JSON.stringify(ref);
};

export const drivingViewProvider = getWindowComputedChannelProviderInjectableBunch({
  id: "ai-tool-driving-view",
  channel: drivingViewChannel,
  windows: ["application"],
  provide: {
    // The view is computed in this window but for the one that follows, so cues and `isHere` are
    // right from where the follower stands.
    instantiate: (di) => () => (_, follower) =>
      di.inject(drivingViewOfWindow)(getKeyOfDrivableWindow(follower)),
  },
});

/**
 * Failures are already caught in the performer, so the user is told of them from the application
 * window and the request doesn't fail because of them.
 */
export const performDrivingActionListener = getWindowRequestListenerInjectableBunch({
  id: "perform-ai-tool-driving-action",
  channel: performDrivingActionChannel,
  windows: ["application"],
  handler: { instantiate: (di) => () => di.inject(performDrivingActionInjectable)() },
});

/** The state of this window's indicator, and its actions. */
export const drivingIndicatorModelInjectionToken = getServiceInjectionToken<{
  /**
   * Undefined in a sub-window until the first state has come from the application window.
   */
  readonly view: IComputedValue<DrivingView | undefined>;
  readonly perform: PerformDrivingAction;
}>("ai-tool-driving-indicator-model");

/**
 * Shares its token with the model for sub-windows. The tags decide which of them a window has, so
 * the indicator needn't know where it is.
 */
export const modelOfApplicationWindowInjectable = getInjectable({
  id: "ai-tool-driving-indicator-model-of-application-window",
  injectionToken: drivingIndicatorModelInjectionToken,
  tags: [applicationWindowOnly],
  // Uses the computed value directly, without a channel, under the same kind of key as the
  // provider above.
  instantiate: (di) => ({
    view: di.inject(drivingViewOfWindow, getKeyOfDrivableWindow(applicationWindowId)),
    perform: di.inject(performDrivingActionInjectable),
  }),
});

export const modelOfSubWindowInjectable = getInjectable({
  id: "ai-tool-driving-indicator-model-of-sub-window",
  injectionToken: drivingIndicatorModelInjectionToken,
  tags: [subWindowOnly],
  instantiate: (di) => ({
    view: di.inject(computedChannelOfWindowInjectionToken)({
      of: applicationWindowId,
      channel: drivingViewChannel,
      pendingValue: undefined,
    })(),
    // Returns at once, without waiting for the request. What the action has changed comes back
    // through `view`.
    perform: (action) => {
      di.inject(requestFromWindowInjectionToken)(
        applicationWindowId,
        performDrivingActionChannel,
        action,
      )
        // Nothing drives while that window is closed.
        .catch(noop);
    },
  }),
});
