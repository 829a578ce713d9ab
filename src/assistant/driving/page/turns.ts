/*
 * Ties the turns of drivers to the rest of the application: who may drive, what happens as a turn
 * begins and ends, and which conversations could drive at all. Permission is worked out for a
 * terminal session from the allowance, the user's switch and the default, and is passed on as
 * computed values, so that a change in one of them spreads by itself. The other way round, the
 * user's switching, a client's leaving and a new default act on the turns.
 */
import { computed, reaction, runInAction } from "mobx";
import {
  aiToolDrivingAllowanceInjectionToken,
  aiToolDrivingEnabledByDefaultInjectionToken,
  aiToolDrivingOfConversationChannel,
  aiToolDrivingOfferedAnywhereChannel,
  setAiToolDrivingOfConversationChannel,
} from "#core/ai-tool-driving/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import {
  askAiConversationRefsInjectionToken,
  askAiConversationsInjectionToken,
} from "#core/ask-ai/contracts.ts";
import { type AskAiConversation, mcpClientLeftChannel } from "#core/ask-ai-functions/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  getWindowComputedChannelProviderInjectableBunch,
  getWindowRequestListenerInjectableBunch,
} from "#shell/window-messaging/contracts.ts";
import { drivingIsOnInjectionToken, drivingTurnsInjectionToken } from "../contracts.ts";
import { switchesOfConversationsInjectable } from "../preferences.ts";
import { createDrivingTurns } from "../turns.ts";
import { drivingConclusionInjectable } from "./conclusion.ts";
import { wayBackInjectable } from "./way-back.ts";

/**
 * Every provider of conversations is asked, and the first session found counts. The result is
 * undefined when none of them knows one, and callers have to cope with that.
 */
export const terminalSessionOfInjectable = make(
  "terminal-session-of-ask-ai-conversation",
  (di) => (conversation: AskAiConversation) =>
    di
      .injectMany(askAiConversationRefsInjectionToken)
      .map(({ terminalSessionOf }) => terminalSessionOf(conversation))
      .find((sessionId) => sessionId !== undefined),
);

export const drivingTurnsInjectable = provide(drivingTurnsInjectionToken, (di) => {
  const wayBack = di.inject(wayBackInjectable);
  const { conclude, dismiss } = di.inject(drivingConclusionInjectable);

  return createDrivingTurns({
    terminalSessionOf: di.inject(terminalSessionOfInjectable),
    // What was still said about the end of the last turn goes as the next one begins.
    onBegin: () => {
      wayBack.hold();
      dismiss();
    },
    // The conclusion given here is what the indicator shows once no turn is current.
    onEnd: (conclusion) => {
      wayBack.leave();
      conclude(conclusion);
    },
  });
});

/** Whether the tool of a terminal session may drive: as the user has set it there, or as he has for all. */
export const drivingOfSessionInjectable = make("ai-tool-driving-of-session", (di) => {
  const isOnByDefault = di.inject(aiToolDrivingEnabledByDefaultInjectionToken);
  const allowance = di.inject(aiToolDrivingAllowanceInjectionToken);
  const switches = di.inject(switchesOfConversationsInjectable);

  // The allowance overrules the rest. After it, `??` matters: a switch set to false is the user's
  // decision and stays false, while a session without a switch, no session at all, or switches
  // that aren't at hand yet fall back to the default. With the default on, a session switched off
  // gives false, and one never touched gives true.
  return (sessionId: string | undefined): boolean =>
    allowance.get().allowed &&
    ((sessionId === undefined ? undefined : switches.reactive.current()?.get(sessionId)) ??
      isOnByDefault.get());
});

export const drivingIsOnInjectable = provide(drivingIsOnInjectionToken, (di) => {
  const isOn = di.inject(drivingOfSessionInjectable);
  const terminalSessionOf = di.inject(terminalSessionOfInjectable);

  // Without a conversation the session is undefined too, so the answer is that of the allowance
  // and the default alone.
  return (conversation) => computed(() => isOn(conversation && terminalSessionOf(conversation)));
});

export const runningConversationsInjectable = make("conversations-that-could-drive", (di) => {
  const lists = di.inject(computedInjectManyInjectionToken)(askAiConversationsInjectionToken);

  // Both the set of lists and what is in each list are read here, so the result follows when a
  // list is added as well as when a conversation comes or goes.
  return computed(() => lists.get().flatMap((conversations) => conversations.get()));
});

export const drivingOfferedAnywhereObserverInjectable = getComputedChannelObserverInjectable(
  aiToolDrivingOfferedAnywhereChannel,
  (di) => {
    const isOn = di.inject(drivingIsOnInjectionToken);
    const conversations = di.inject(runningConversationsInjectable);

    // The undefined in front asks for the default itself. With the default on, driving is offered
    // even while no conversation runs; with it off, one conversation that is switched on is
    // enough.
    return computed(() =>
      [undefined, ...conversations.get()].some((conversation) => isOn(conversation).get()),
    );
  },
  { tags: [applicationWindowOnly] },
);

export const drivingOfConversationProvider = getWindowComputedChannelProviderInjectableBunch({
  id: "ai-tool-driving-of-conversation",
  channel: aiToolDrivingOfConversationChannel,
  windows: ["application"],
  provide: {
    consumptions: [aiToolDrivingAllowanceInjectionToken],
    instantiate: (di) => () => (sessionId) => {
      const isOn = di.inject(drivingOfSessionInjectable)();
      const allowance = di.inject(aiToolDrivingAllowanceInjectionToken)();
      const conversations = di.inject(runningConversationsInjectable)();
      const terminalSessionOf = di.inject(terminalSessionOfInjectable)();

      // Undefined says that there is nothing to switch, because driving isn't allowed or no
      // running conversation belongs to the session. That differs from `enabled: false`, where
      // there is a switch and it is off.
      return computed(() =>
        allowance.get().allowed &&
        conversations.get().some((conversation) => terminalSessionOf(conversation) === sessionId)
          ? { enabled: isOn(sessionId) }
          : undefined,
      );
    },
  },
});

/** Lets the tool of a terminal session drive again that the user has stopped. */
export const letSessionGoOnInjectable = make(
  "let-ai-tool-of-session-drive-again",
  (di) => (sessionId: string) => {
    const terminalSessionOf = di.inject(terminalSessionOfInjectable);
    // A session is all that the caller knows, whereas the turns are told of a conversation, so it
    // is looked up among those running.
    const conversation = di
      .inject(runningConversationsInjectable)
      .get()
      .find((each) => terminalSessionOf(each) === sessionId);

    // Nothing happens when the session's conversation no longer runs.
    if (conversation) {
      di.inject(drivingTurnsInjectionToken).allowAgain(conversation);
    }
  },
);

/** Turning it on is also the user's word that a tool that he has stopped may go on. */
export const setDrivingOfConversationListener = getWindowRequestListenerInjectableBunch({
  id: "set-ai-tool-driving-of-conversation",
  channel: setAiToolDrivingOfConversationChannel,
  windows: ["application"],
  handler: {
    instantiate:
      (di) =>
      () =>
      async ({ sessionId, enabled }) => {
        // The switches may not have been loaded yet, and a change needs them, so this waits for
        // them, where the permission above makes do with the default.
        const switches = await di.inject(switchesOfConversationsInjectable)().promise();
        // After an `await` no action of a caller is still open, so the change needs one of its
        // own.
        runInAction(() => switches.set(sessionId, enabled));

        // Comes after the switch is set, so that the permission already stands when the tool is
        // let go on.
        if (enabled) {
          di.inject(letSessionGoOnInjectable)()(sessionId);
        }
      },
  },
});

/** Others need not wait behind a client that has left while it thought. */
export const endTurnOfClientThatLeftInjectable = getMessageChannelListenerInjectable({
  id: "end-driving-turn",
  channel: mcpClientLeftChannel,
  tags: [applicationWindowOnly],
  getHandler:
    (di) =>
    ({ id }) =>
      di.inject(drivingTurnsInjectionToken).leave({ mcpClient: { id, name: "" } }),
});

export const followDrivingByDefault = getInstantInjectableBunch({
  id: "follow-ai-tool-driving-by-default",
  windows: ["application"],
  run: {
    consumptions: [aiToolDrivingEnabledByDefaultInjectionToken, drivingTurnsInjectionToken],
    instantiate: (di) => () => () => {
      const turns = di.inject(drivingTurnsInjectionToken)();

      // A reaction leaves out the value it starts with: neither branch runs at startup, only when
      // the default changes. Turning it on lifts the stops of all drivers, not of one session as
      // the switch above does.
      return reaction(
        () => di.inject(aiToolDrivingEnabledByDefaultInjectionToken)().get(),
        (isOn) => (isOn ? turns.allowAllAgain() : turns.endWhileIdle()),
      );
    },
  },
});
