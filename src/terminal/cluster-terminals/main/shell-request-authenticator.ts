/*
 * Hands out random tokens for terminals and checks them when a web socket asks to connect. The
 * listener at the end answers requests over a channel with a token as base64 text; the same shared
 * instance later compares the text that comes back with the stored bytes. Tokens live in memory,
 * by cluster and then by tab, so a token must be fetched before its socket is opened.
 */
import { randomBytes, timingSafeEqual } from "node:crypto";
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { type ShellOfTab, shellApiAuthTokenChannel } from "../channels.ts";

/** Lets in the web sockets of terminals. Each token admits one, of one tab. */
export class ShellRequestAuthenticator {
  readonly #tokens = new Map<string, Map<string, Buffer>>();

  /** It takes the place of an earlier one of the tab. */
  async getAuthToken({ clusterId, tabId }: ShellOfTab): Promise<Buffer> {
    const token = randomBytes(128);
    const tokensOfCluster = this.#tokens.get(clusterId) ?? new Map<string, Buffer>();
    this.#tokens.set(clusterId, tokensOfCluster.set(tabId, token));

    return token;
  }

  authenticate(
    clusterId: string,
    tabId: string | undefined,
    token: string | undefined,
  ): tabId is string {
    const tokens = this.#tokens.get(clusterId);

    if (!tokens || !tabId || !token) {
      return false;
    }

    // Decoding comes first because the stored token is raw bytes, while the listener below gave it
    // out as base64.
    const given = Buffer.from(token, "base64");
    const expected = tokens.get(tabId);

    // The order matters: timingSafeEqual throws when lengths differ, so they are compared before
    // it. The delete comes last, so a wrong guess leaves the token in place, while a match uses it
    // up and yields true.
    return (
      expected !== undefined &&
      expected.length === given.length &&
      timingSafeEqual(expected, given) &&
      tokens.delete(tabId)
    );
  }
}

export const shellRequestAuthenticatorInjectable = make(
  "shell-request-authenticator",
  () => new ShellRequestAuthenticator(),
);

export const shellApiAuthTokenListenerInjectable = getRequestChannelListenerInjectable({
  channel: shellApiAuthTokenChannel,
  getHandler: (di) => {
    const authenticator = di.inject(shellRequestAuthenticatorInjectable);

    return async (shell) => (await authenticator.getAuthToken(shell)).toString("base64");
  },
});
