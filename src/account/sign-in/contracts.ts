import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

/** Whatever the identity server answers with the tokens, all of which is kept. */
export type TokenResponse = Readonly<Record<string, unknown>>;

/** Asks main to sign the user in, in his browser. Answered when that has ended, however it did. */
export const startAuthenticationChannel = getRequestChannel<void, Result<TokenResponse>>(
  "start-authentication",
);

/** Ends the sign-in that is under way. */
export const cancelAuthenticationChannel = getRequestChannel("cancel-authentication");

/** Tells windows the address that was opened in the browser, for who has to open it by hand. */
export const setAuthorizationUrlChannel = getMessageChannel<string>("set-authorization-url");
