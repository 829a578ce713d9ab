import { startFrame, tellOwner } from "#shell/strangers-frames/page/frame/contracts.ts";
import { type ChatReport, isChatCommand } from "../messages.ts";

// Runs beside the script of the support's vendor, whose interface this is.

type Widget = ((scope: string, command: string, argument?: unknown) => unknown) & {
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
      concierge: { name: "Ostrel support", title: { "*": "Ostrel support" } },
    },
    authenticate: {
      chat: {
        jwtFn: (takeToken: (token: string) => void) => {
          takeTokens.push(takeToken);
          report({ chat: "needs-token" });
        },
      },
    },
  },
};

const getWidget = (): Widget | undefined => {
  const widget = page.zEmbed ?? page.zE;

  return typeof widget === "function" ? (widget as Widget) : undefined;
};

let followsClosing = false;

startFrame((message) => {
  if (!isChatCommand(message)) {
    return;
  }

  const widget = getWidget();

  switch (message.chat) {
    case "activate":
      widget?.activate?.({ hideOnClose: true });
      widget?.("webWidget", "chat:addTags", message.tags);

      if (widget && !followsClosing) {
        followsClosing = true;
        widget("webWidget:on", "close", () => report({ chat: "closed" }));
      }

      break;
    case "token":
      for (const takeToken of takeTokens) {
        if (message.token) {
          takeToken(message.token);
        }
      }

      takeTokens = [];

      break;
    case "tell-state":
      report({
        chat: "state",
        isLoaded: Boolean(widget?.activate),
        isHidden: widget?.("webWidget:get", "display") === "hidden",
      });

      break;
    case "hide":
      widget?.("webWidget", "hide");

      break;
    case "logout":
      widget?.("webWidget", "logout");

      break;
    case "reauthenticate":
      widget?.("webWidget", "chat:reauthenticate");
  }
});
