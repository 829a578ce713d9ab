/*
 * Drives the vendor's chat widget inside a frame, on commands from the window that owns it, and
 * reports back. Each message is checked and then goes to the state report, to the callbacks that
 * wait for a token, or to the widget. Between messages the code remembers those callbacks and
 * whether it already listens for the chat's closing.
 */
import logo from "#icon.svg";
import { startFrame, tellOwner } from "#shell/strangers-frames/page/frame/contracts.ts";
import { type ChatCommand, type ChatReport, isChatCommand } from "../messages.ts";

// Runs beside the script of the support's vendor, whose interface this is.

type Widget = ((scope: string, command: string, argument?: unknown) => unknown) & {
  /**
   * May be missing on a widget that is already there; `tellState` takes its presence to mean that
   * the chat is loaded.
   */
  readonly activate?: (options: { readonly hideOnClose: boolean }) => void;
};

const page = globalThis as { zESettings?: object; zEmbed?: unknown; zE?: unknown };

const report = (told: ChatReport) => tellOwner(told);

/** What waits for the user's token, which the window has. */
let takeTokens: ((token: string) => void)[] = [];

page.zESettings = {
  analytics: false,
  errorReporting: false,
  webWidget: {
    color: { theme: "#3d90ce" },
    offset: { vertical: "20px" },
    navigation: { popoutButton: { enabled: false } },
    contactForm: { suppress: true },
    chat: {
      suppress: true,
      title: { "*": "Chat with Ostrel support" },
      concierge: {
        avatarPath: logo,
        name: "Ostrel support",
        title: { "*": "Ostrel support" },
      },
    },
    authenticate: {
      chat: {
        // Called by the widget when it wants a token. The callback has to be kept, since the
        // answer comes later, as a `token` command.
        jwtFn: (takeToken: (token: string) => void) => {
          takeTokens.push(takeToken);
          report({ chat: "needs-token" });
        },
      },
    },
  },
};

/**
 * Looked up anew for each message, because the vendor's script may set it only after this code has
 * run.
 */
const getZendeskWidget = (): Widget | undefined => {
  const widget = page.zEmbed ?? page.zE;

  return typeof widget === "function" ? (widget as Widget) : undefined;
};

let isFollowingClose = false;

/**
 * Without the flag each activation would add a listener, and after three of them one closing would
 * be reported three times.
 */
const subscribeToZendeskClose = (widget: Widget) => {
  if (!isFollowingClose) {
    isFollowingClose = true;
    widget("webWidget:on", "close", () => report({ chat: "closed" }));
  }
};

const activateZendesk = (widget: Widget, tags: readonly string[]) => {
  widget.activate?.({ hideOnClose: true });
  widget("webWidget", "chat:addTags", tags);
  subscribeToZendeskClose(widget);
};

const passOnToken = (token: string | undefined) => {
  // The list is emptied before the callbacks run, so a request that one of them makes waits for
  // the next token instead of being lost. Without a token the waiting callbacks are dropped
  // uncalled.
  const waiting = takeTokens;
  takeTokens = [];

  for (const takeToken of token ? waiting : []) {
    takeToken(token as string);
  }
};

/**
 * Answers without a widget too: both values are then false.
 */
const tellState = (widget: Widget | undefined) =>
  report({
    chat: "state",
    isLoaded: Boolean(widget?.activate),
    isHidden: widget?.("webWidget:get", "display") === "hidden",
  });

const logoutZendesk = (widget: Widget) => widget("webWidget", "logout");
const loginZendesk = (widget: Widget) => widget("webWidget", "chat:reauthenticate");

/**
 * Handles the commands that need a widget. `tell-state` and `token` are dealt with earlier, as
 * they have to work without one.
 */
const act = (widget: Widget, command: ChatCommand) => {
  switch (command.chat) {
    case "activate":
      return activateZendesk(widget, command.tags);
    case "hide":
      return widget("webWidget", "hide");
    case "logout":
      return logoutZendesk(widget);
    case "reauthenticate":
      return loginZendesk(widget);
  }
};

startFrame((message) => {
  if (!isChatCommand(message)) {
    return;
  }

  const widget = getZendeskWidget();

  if (message.chat === "tell-state") {
    tellState(widget);
  } else if (message.chat === "token") {
    passOnToken(message.token);
  } else if (widget) {
    // While there is no widget these commands are dropped, not queued. The window can learn
    // through `tell-state` whether the chat is loaded.
    act(widget, message);
  }
});
