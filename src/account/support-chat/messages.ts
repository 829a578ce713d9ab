// What the window and the frame with the chat tell each other, and nothing else

export type ChatCommand =
  | { readonly chat: "activate"; readonly tags: readonly string[] }
  | { readonly chat: "hide" | "logout" | "reauthenticate" | "tell-state" }
  /** For the chat that has asked for it. There is none when the user can't be authenticated. */
  | { readonly chat: "token"; readonly token: string | undefined };

export type ChatReport =
  | { readonly chat: "needs-token" }
  | { readonly chat: "closed" }
  | { readonly chat: "state"; readonly isLoaded: boolean; readonly isHidden: boolean };

const isAbout =
  (...subjects: readonly string[]) =>
  (message: unknown): boolean =>
    subjects.includes(String((message as { readonly chat?: unknown } | null)?.chat));

const isKnownCommand = isAbout(
  "activate",
  "hide",
  "logout",
  "reauthenticate",
  "tell-state",
  "token",
);
const isKnownReport = isAbout("needs-token", "closed", "state");

export const isChatCommand = (message: unknown): message is ChatCommand => isKnownCommand(message);
export const isChatReport = (message: unknown): message is ChatReport => isKnownReport(message);
