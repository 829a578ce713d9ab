import { getMessageChannelToMain, getRequestChannel } from "#core/messaging/contracts.ts";

export type ShellOfTab = { readonly clusterId: string; readonly tabId: string };

/** Gives the token by which a tab may open the web socket of its shell. */
export const shellApiAuthTokenChannel = getRequestChannel<ShellOfTab, string>(
  "shell-api-auth-token",
);

/** Ends the shell of a tab that is gone for good, even if no terminal is connected with it. */
export const endShellChannel = getMessageChannelToMain<ShellOfTab>("end-shell-of-tab");

/** Types a text into the shell of a tab, if nothing else is there that would get it. Tells whether it did. */
export const typeAtPromptChannel = getRequestChannel<
  ShellOfTab & {
    readonly text: string;
    /** Whether it is a shell of this computer, of which the system tells what runs in it. */
    readonly isLocal: boolean;
  },
  boolean
>("type-at-prompt-of-shell");

/** The path of those web sockets. */
export const pathOfShells = "/api";

/** Closes the web socket of a tab whose shell has ended, and which would start another only if the user asks. */
export const shellHasEndedCode = 4000;
