/*
 * Runs the support chat that lives in a separate frame, and keeps whether it is loading or open.
 * The first toggle opens the frame and starts a timer that keeps asking for its state. The first
 * report that the chat is loaded activates it, and a later one that it is no longer hidden ends
 * the loading. After that, toggling hides the chat or activates it again in the same frame.
 * Commands go out through post, and reports come back through receive.
 */
import { observable, reaction, runInAction } from "mobx";
import {
  ostrelIdPreferredUsernameInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  applicationVersionInjectionToken,
  buildSettingInjectionToken,
  platformInjectionToken,
} from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { logsExportChannel } from "#shell/log-export/contracts.ts";
import {
  openStrangersFrameInjectionToken,
  type StrangersFrame,
} from "#shell/strangers-frames/contracts.ts";
import { type ChatCommand, isChatReport } from "../messages.ts";
import { getJWTInjectable } from "./chat-token.ts";

/**
 * Compared with a difference of Date.now() values, so this is ten seconds.
 */
const timeToLoad = 10_000;
const pauseBetweenLooks = 200;

/**
 * The chat writes this box and the status bar item for exporting logs reads it, so both must get
 * the same one.
 */
export const isChatOpenInjectable = make("is-chat-open", () => observable.box(false));

export const exportLogsInjectable = make(
  "export-logs",
  (di) => () => di.inject(sendMessageToChannelInjectionToken)(logsExportChannel),
);

/** Tells support what the user works with. */
export const getTagsInjectable = make("get-support-tags", (di) => () => {
  // Read at each call, so the tags name whoever is signed in when the chat opens. Version 1.2.3
  // becomes ostrel_version_1_2_3, and without a username the last tag is left out.
  const username = di.inject(ostrelIdPreferredUsernameInjectionToken).get();

  return [
    `ostrel_version_${di.inject(applicationVersionInjectionToken).replaceAll(".", "_")}`,
    `ostrel_os_${di.inject(platformInjectionToken)}`,
    ...(username ? [`ostrel_id_${username}`] : []),
  ];
});

/** The chat with support, which a vendor draws in a frame. It is loaded when the user first wants it. */
export const supportChatInjectable = make("support-chat", (di) => {
  const isOpen = di.inject(isChatOpenInjectable);
  const isLoading = observable.box(false);
  const getJWT = di.inject(getJWTInjectable);
  const getTags = di.inject(getTagsInjectable);
  const userId = di.inject(ostrelIdUserIdInjectionToken);
  const host = di.inject(buildSettingInjectionToken, "OSTREL_SUPPORT_CHAT_HOST");
  const setControlledInterval = di.inject(setControlledIntervalInjectionToken);
  let frame: StrangersFrame | undefined;
  // Does nothing until a load starts, which puts in the function that stops that load's timer.
  let endLoading = () => {};

  // Without a frame the command is dropped, so a change of user before the chat was ever opened
  // sends nothing.
  const post = (command: ChatCommand) => frame?.post(command);

  const tell = (action: string) =>
    di.inject(tellTelemetryInjectionToken)({
      name: "ostrel-support",
      action,
      userInteraction: true,
    });

  const open = () => {
    post({ chat: "activate", tags: getTags() });
    runInAction(() => isOpen.set(true));
    tell("open-support-dialog");
  };

  const close = () => {
    // The frame may report a close after the user has already hidden the chat with the button. The
    // check keeps that from being counted twice in telemetry.
    if (isOpen.get()) {
      runInAction(() => isOpen.set(false));
      tell("close-support-dialog");
    }
  };

  const cancelLoading = () => {
    endLoading();
    frame?.close();
    // Forgetting the frame lets the next toggle start a fresh load.
    frame = undefined;
    runInAction(() => isOpen.set(false));
    di.inject(showErrorNotificationInjectionToken)(
      `Support Service at ${new URL(host).origin} is currently not reachable. Please check your Internet connection.`,
    );
  };

  const receive = async (message: unknown) => {
    if (!isChatReport(message)) {
      return;
    }

    if (message.chat === "needs-token") {
      // The token is awaited before post looks at the frame, so if the frame was closed in the
      // meantime the token goes nowhere.
      post({ chat: "token", token: await getJWT() });
    } else if (message.chat === "closed") {
      close();
    } else if (message.chat === "state" && isLoading.get() && message.isLoaded) {
      // Loading ends in two steps. The first loaded report activates the chat, and the spinner
      // stays until a later report says that it is visible.
      if (!isOpen.get()) {
        open();
      } else if (!message.isHidden) {
        endLoading();
      }
    }
  };

  const startZendeskLoad = () => {
    const start = Date.now();
    runInAction(() => isLoading.set(true));
    const stopLooking = setControlledInterval(() => {
      // The time limit holds only while the chat has not been activated; from then on each tick
      // just asks for the state.
      if (!isOpen.get() && Date.now() - start >= timeToLoad) {
        cancelLoading();
      } else {
        post({ chat: "tell-state" });
      }
    }, pauseBetweenLooks);

    // Set before the frame is opened, so that a script failure stops this timer too.
    endLoading = () => {
      stopLooking();
      runInAction(() => isLoading.set(false));
    };
    frame = di.inject(openStrangersFrameInjectionToken)("support-chat", {
      onMessage: (message) => void receive(message),
      onScriptFailure: cancelLoading,
    });
  };

  // The next user must not find the conversation of the one before.
  reaction(
    () => userId.get(),
    (id) => post({ chat: id ? "reauthenticate" : "logout" }),
  );

  return {
    isLoading,

    toggle: () => {
      if (!frame) {
        startZendeskLoad();
      } else if (isOpen.get()) {
        post({ chat: "hide" });
        close();
      } else if (!isLoading.get()) {
        open();
      }
    },
  };
});
