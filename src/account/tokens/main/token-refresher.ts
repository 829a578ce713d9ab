/*
 * Refreshes a user's tokens ahead of their expiry and goes on trying through failures until it is
 * stopped. start plans the first turn from the access token's expiry and then follows an iterator,
 * whose turns call refresh; a success plans the next turn from expires_in. A refresh runs through
 * refreshAndReschedule, refreshWithRetry and attempt, which waits for the network, reads the
 * refresh token and uses it. Concurrent callers share one refresh in flight. stop aborts the
 * signal that running work has captured and puts a new controller in place for whatever begins
 * later.
 */
import type { TokenClaims } from "#core/account/contracts.ts";
import type { Logger } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { createAbortError, isAbortError, isErrorObject } from "#core/utilities/errors/errors.ts";
import { onAbort, rejectPromiseBy } from "#core/utilities/events/abort.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { Tokens } from "../auth-token-store.ts";
import { InvalidGrantError } from "../refresh-tokens.ts";
import {
  InvalidTokenSetError,
  NetworkUnavailableError,
  RefreshTokenReplacedError,
  RefreshTokenUnavailableError,
  TokenRefreshTimeoutError,
} from "./refresh-errors.ts";
import {
  createRefreshIterator,
  earlyRefreshPercentage,
  type RefreshIterator,
  type RefreshIteratorStatus,
} from "./refresh-iterator.ts";

export type TokenSet = Partial<Tokens> & {
  /** In seconds. */
  readonly expires_in?: number;
  /** Those of the ID token. */
  readonly claims: () => TokenClaims | undefined;
};

export type OpenIdClient = {
  readonly refresh: (refreshToken: string, signal: AbortSignal) => Promise<TokenSet>;
};

export type NetworkStatusIterator = AsyncGenerator<{ readonly online: boolean }, void>;

type Dependencies = {
  readonly getDecodedAccessToken: () => TokenClaims | undefined;
  /** Read reactively. */
  readonly getRefreshToken: () => string | undefined;
  readonly isAuthenticated: () => boolean;
  readonly healthCheckUrl: string;
  readonly getOpenIdClient: () => Promise<OpenIdClient | undefined>;
  readonly onNewTokens: (tokens: Tokens) => unknown;
  readonly onRefreshTokenError: (error: unknown) => unknown;
  readonly getNetworkStatusIterator: (
    url: string,
    agent: object,
    timeLimit: number,
    interval: number,
  ) => NetworkStatusIterator;
  readonly logger?: Pick<Logger, "info" | "warn" | "debug">;
  readonly delay: (milliseconds: number, signal?: AbortSignal) => Promise<void>;
  readonly refreshRequestTimeoutMs: number;
  readonly agent: object;
};

const refreshTokenTimeout = 60_000;
const defaultRefreshInterval = 60_000;
const healthCheckInterval = 5_000;
const healthCheckRequestTimeout = 10_000;
const healthCheckRetryMaxTimes = 30;
const initialRetryDelayMs = 100;
const maxRetryDelayMs = 300_000;
const openIdClientTimeout = 6_000;

type RefreshRequestError = "refresh-token-rejected" | "failed";

const isUnusableRefreshToken = (error: unknown) =>
  error instanceof InvalidGrantError || error instanceof RefreshTokenUnavailableError;

const formatTime = (time: number) => new Date(time).toISOString();

/** Settles as the promise does, unless the time is up or the signal aborts before. */
const withTimeLimit = async <Value>(
  promise: Promise<Value>,
  milliseconds: number,
  signal: AbortSignal,
  createError: () => Error,
): Promise<Value> => {
  // Never resolves, only rejects, so the race can be won with a value just by the given promise.
  // That promise isn't cancelled when it loses: its work may go on, and its outcome is ignored.
  const end = Promise.withResolvers<never>();
  const timer = setTimeout(() => end.reject(createError()), milliseconds);
  const stopListening = onAbort(signal, () => end.reject(createAbortError()));

  try {
    return await Promise.race([promise, end.promise]);
  } finally {
    clearTimeout(timer);
    stopListening();
  }
};

/** Keeps the tokens of the signed-in user fresh, whatever happens to network, server and clocks. */
export class TokenRefresher {
  private readonly dependencies: Dependencies;
  private openIdClient: OpenIdClient | undefined;
  private tokenRefreshIterator: RefreshIterator<Tokens> | undefined;
  private networkStatusIterator: NetworkStatusIterator | undefined;
  private enabled = false;
  private inFlightRefresh: Promise<Tokens> | undefined;
  /**
   * Belongs to one run. Work captures its signal at the beginning and must not read this field
   * again later, since stop replaces it.
   */
  private abortController = new AbortController();
  /**
   * Holds the signal and not a flag: once stop aborts it, requestRefresh no longer takes it for a
   * refusal, even if the field hasn't been cleared yet.
   */
  private waitingForAnotherRefreshTokenSignal: AbortSignal | undefined;
  private readonly refreshTokenUnusableListeners = new Set<() => void>();

  /** By how many seconds the clock of this computer is ahead of the identity server's. */
  timeSkew = 0;

  constructor(dependencies: Dependencies) {
    this.dependencies = dependencies;
  }

  get status(): RefreshIteratorStatus | undefined {
    return this.tokenRefreshIterator?.status;
  }

  /** Resolves when it is stopped. */
  async start(): Promise<void> {
    const { logger, isAuthenticated, delay } = this.dependencies;

    if (this.enabled) {
      logger?.warn("TokenRefresher already enabled, do nothing.");

      return;
    }

    if (this.status?.done === false) {
      logger?.warn("Iterator already set, do nothing.");

      return;
    }

    if (!isAuthenticated()) {
      logger?.warn("Not authenticated, tokenRefresher not started.");

      return;
    }

    const { signal } = this.abortController;
    const iterator = createRefreshIterator({
      refresh: () => this.refresh(),
      delay: (milliseconds) => delay(milliseconds, signal),
      logInfo: logger?.info,
    });
    // Both fields are set before the first await: a second start has to find them, and
    // refreshAndReschedule plans the next turn only when the iterator is in its field.
    this.enabled = true;
    this.tokenRefreshIterator = iterator;

    try {
      await this.scheduleFirst(iterator);
      await this.startTokenRefreshIterator(iterator);
    } catch (error) {
      if (!isAbortError(error)) {
        throw error;
      }

      logger?.info("TokenRefresher stopped while refreshing tokens.");
    } finally {
      // Unless it was stopped and started again meanwhile.
      if (!signal.aborted) {
        this.enabled = false;
      }
    }
  }

  private async scheduleFirst(iterator: RefreshIterator<Tokens>) {
    const { logger, getDecodedAccessToken } = this.dependencies;
    const { exp, iat } = getDecodedAccessToken() ?? {};

    if (exp === undefined) {
      logger?.info(
        `No exp found from token, set refresh interval by default ${defaultRefreshInterval}ms.`,
      );
      iterator.schedule(defaultRefreshInterval);

      return;
    }

    // The skew brings the clocks together: with a local clock 10 seconds ahead, now reads 1,010
    // when the server has 1,000, and an expiry at 1,300 gives 290 + 10 = 300 seconds.
    const seconds = exp - Date.now() / 1_000 + this.timeSkew;
    // What has longer to live than it was given comes from a server whose clock is ahead.
    const isFromFuture = iat !== undefined && seconds > exp - iat + 1;

    // With a server an hour ahead, a lifetime of 300 and no skew known yet, seconds is 3,900, more
    // than 301, so the token is refreshed at once, which also measures the skew.
    if (seconds > 0 && !isFromFuture) {
      logger?.info(
        `Detect token expires in ${Math.round(seconds)}s (${seconds * 1_000}ms), set refresh interval.`,
      );
      iterator.schedule(seconds * 1_000);
    } else {
      logger?.info("Token is already expired, refresh right away");
      await this.refresh();
    }
  }

  private async startTokenRefreshIterator(iterator: RefreshIterator<Tokens>) {
    const { logger } = this.dependencies;
    logger?.info(
      `Start token refresh iterator... scheduled next refresh ${formatTime(iterator.status.nextRefreshTime)}`,
    );

    try {
      for (let step = await iterator.next(); !step.done; step = await iterator.next()) {
        logger?.debug(
          `tokenRefreshIterator got new tokens.. rescheduled next refresh ${formatTime(iterator.status.nextRefreshTime)}`,
        );
      }
    } catch (error) {
      await iterator.return(`failed refresh: ${formatUnknownError(error)}`);
      throw error;
    }
  }

  async stop(reason = "stop()"): Promise<void> {
    this.enabled = false;
    this.abortController.abort();
    this.abortController = new AbortController();
    // The aborted refresh may still be settling; dropping it lets the next call begin its own
    // under the new signal instead of sharing a rejection.
    this.inFlightRefresh = undefined;
    this.timeSkew = 0;
    await Promise.all([
      this.stopTokenRefreshIterator(reason),
      this.stopNetworkStatusIterator(reason),
    ]);
  }

  async stopTokenRefreshIterator(reason = "stopTokenRefreshIterator()"): Promise<void> {
    const iterator = this.tokenRefreshIterator;
    // Emptied before the wait, so that a refresh that ends meanwhile can't plan another turn on a
    // closing iterator.
    this.tokenRefreshIterator = undefined;
    await iterator?.return(reason);
  }

  async stopNetworkStatusIterator(reason = "stopNetworkStatusIterator()"): Promise<void> {
    const iterator = this.networkStatusIterator;
    this.networkStatusIterator = undefined;

    if (iterator) {
      this.dependencies.logger?.debug(`Network status iterator stopped by ${reason}`);
      // It ends after the probe that is under way, which nobody waits for.
      void iterator.return();
    }
  }

  /** Gives new tokens. Whoever asks meanwhile gets the same. */
  refresh(): Promise<Tokens> {
    if (!this.inFlightRefresh) {
      const refresh = this.refreshAndReschedule().finally(() => {
        // A refresh that stop has dropped may settle after a new one has begun, and must leave
        // that one in its place.
        if (this.inFlightRefresh === refresh) {
          this.inFlightRefresh = undefined;
        }
      });
      this.inFlightRefresh = refresh;
    }

    return this.inFlightRefresh;
  }

  async forceRefresh(): Promise<void> {
    this.dependencies.logger?.info("forceRefresh() refreshing tokens...");
    await this.refresh();
  }

  /** Refreshes for a window, which is told soon when that makes no sense or takes long. */
  requestRefresh(): Promise<
    Result<{ readonly refreshToken: string; readonly accessToken: string }, RefreshRequestError>
  > {
    const waiting = this.waitingForAnotherRefreshTokenSignal;

    // The refresh in flight stays pending until another token comes, so joining it here would only
    // keep the window waiting.
    if (waiting && !waiting.aborted) {
      return Promise.resolve(result.error("refresh-token-rejected"));
    }

    const { refreshRequestTimeoutMs, logger } = this.dependencies;

    return new Promise((resolve) => {
      // The first outcome wins. Later calls change nothing, as a promise resolves only once.
      const settle = (outcome: Awaited<ReturnType<TokenRefresher["requestRefresh"]>>) => {
        clearTimeout(timer);
        this.refreshTokenUnusableListeners.delete(onUnusable);
        resolve(outcome);
      };
      const onUnusable = () => settle(result.error("refresh-token-rejected"));
      // Only the window's wait ends here; the refresh goes on for those who share it.
      const timer = setTimeout(() => {
        logger?.info(
          `No tokens within ${refreshRequestTimeoutMs}ms of a refresh request, still refreshing.`,
        );
        settle(result.error("failed"));
      }, refreshRequestTimeoutMs);
      // A refused token doesn't settle the refresh, so this listener is how the window hears of
      // it. It is added before refresh is called, so that no refusal is missed.
      this.refreshTokenUnusableListeners.add(onUnusable);

      this.refresh().then(
        ({ refresh_token: refreshToken, access_token: accessToken }) =>
          settle(
            refreshToken && accessToken
              ? result.ok({ refreshToken, accessToken })
              : result.error("failed"),
          ),
        () => settle(result.error("failed")),
      );
    });
  }

  getEarlyRefreshInMs(milliseconds: number): number {
    return milliseconds * earlyRefreshPercentage;
  }

  getRetryDelay(retryCount: number): number {
    // Counts from 1: the pauses are 100, 200, 400 and so on. The 12th is 204,800; the 13th would
    // be 409,600 and is cut to 300,000, as are all later ones.
    return Math.min(initialRetryDelayMs * 2 ** (retryCount - 1), maxRetryDelayMs);
  }

  private async refreshAndReschedule(): Promise<Tokens> {
    const { logger, onNewTokens } = this.dependencies;
    const tokenSet = await this.refreshWithRetry();
    logger?.info("Successfully got new TokenSet");

    if (tokenSet.expires_in && this.tokenRefreshIterator) {
      this.tokenRefreshIterator.schedule(tokenSet.expires_in * 1_000);
      logger?.info(
        `Refresh(). got new tokens.. rescheduled next refresh ${formatTime(this.tokenRefreshIterator.status.nextRefreshTime)}`,
      );
    }

    const { access_token, refresh_token, id_token } = tokenSet;
    const tokens = { access_token, refresh_token, id_token };
    onNewTokens(tokens);

    return tokens;
  }

  /** Goes on until there are new tokens, or until it is stopped. */
  private async refreshWithRetry(): Promise<TokenSet & Tokens> {
    const { logger, onRefreshTokenError, delay } = this.dependencies;
    const { signal } = this.abortController;
    const throwIfAborted = () => {
      if (signal.aborted) {
        throw createAbortError();
      }
    };
    let retryCount = 0;

    for (;;) {
      // Filled in by attempt before it can fail over the token, because the thrown error doesn't
      // say which token was refused.
      const usedRefreshToken = { current: undefined as string | undefined };

      try {
        // The await is needed: without it a rejection would pass by the catch below and end the
        // loop.
        return await this.attempt(signal, throwIfAborted, usedRefreshToken);
      } catch (error) {
        // Checked first, because a stop can show up as some other error, which would then be
        // reported and retried.
        throwIfAborted();

        if (isAbortError(error)) {
          throw error;
        }

        if (error instanceof RefreshTokenReplacedError) {
          logger?.info("Refresh token was replaced while refreshing, refreshing the new one.");

          continue;
        }

        try {
          // A failure to report is just logged, as throwing it from here would end the retries for
          // good.
          await onRefreshTokenError(error);
        } catch (reportError) {
          logger?.warn("Could not report a failed token refresh", reportError);
        }

        throwIfAborted();

        if (isUnusableRefreshToken(error)) {
          await this.waitForAnotherRefreshToken(usedRefreshToken.current, signal);
          retryCount = 0;
        } else {
          retryCount += 1;
          // The pause may simply resolve when aborted, so the check after it decides whether there
          // is another turn.
          await delay(this.getRetryDelay(retryCount), signal);
        }

        throwIfAborted();
      }
    }
  }

  private async waitForAnotherRefreshToken(refused: string | undefined, signal: AbortSignal) {
    const { logger, getRefreshToken } = this.dependencies;
    logger?.info("Refresh token cannot be used, waiting for another one before refreshing again.");
    // Set before the listeners are told, so that a window that asks again right away gets the
    // refusal at once.
    this.waitingForAnotherRefreshTokenSignal = signal;

    for (const tell of [...this.refreshTokenUnusableListeners]) {
      tell();
    }

    // Turns false into undefined, which keeps the wait going. Losing the token counts as a change
    // too: going from "first" to undefined ends this wait, the next attempt finds no token, and
    // the wait after that lasts until there is one.
    const other = await waitUntilDefined(() => getRefreshToken() !== refused || undefined, {
      signal,
    });

    // After a stop and a new start the field may hold the newer run's signal, which must stay.
    if (this.waitingForAnotherRefreshTokenSignal === signal) {
      this.waitingForAnotherRefreshTokenSignal = undefined;
    }

    if (!other.isOk) {
      throw other.error;
    }
  }

  private async attempt(
    signal: AbortSignal,
    throwIfAborted: () => void,
    usedRefreshToken: { current: string | undefined },
  ): Promise<TokenSet & Tokens> {
    const { getRefreshToken, isAuthenticated, getOpenIdClient } = this.dependencies;
    throwIfAborted();
    // The network comes first because the wait can be long; the token is read after it, so a
    // sign-in during the wait is taken into account.
    await this.waitForNetwork(signal);
    throwIfAborted();

    const refreshToken = getRefreshToken();
    usedRefreshToken.current = refreshToken;

    if (!isAuthenticated()) {
      throw new RefreshTokenUnavailableError("not authenticated");
    }

    if (!refreshToken) {
      throw new RefreshTokenUnavailableError("no refresh token stored");
    }

    // Kept for later attempts, even across stop. An undefined client isn't kept: it fails this
    // attempt, and the next one asks again.
    this.openIdClient ??= await withTimeLimit(
      getOpenIdClient(),
      openIdClientTimeout,
      signal,
      () => new Error(`get openIdClient timeout ${openIdClientTimeout}ms`),
    );
    throwIfAborted();

    if (!this.openIdClient) {
      throw new Error("openIdClient is undefined");
    }

    const tokenSet = await this.useRefreshToken(this.openIdClient, refreshToken, signal);
    throwIfAborted();

    // Another sign-in may have happened during the request. Throwing here keeps the outdated
    // tokens from reaching onNewTokens.
    if (getRefreshToken() !== refreshToken) {
      throw new RefreshTokenReplacedError();
    }

    return tokenSet;
  }

  private async useRefreshToken(
    client: OpenIdClient,
    refreshToken: string,
    signal: AbortSignal,
  ): Promise<TokenSet & Tokens> {
    const begin = Date.now();

    try {
      const tokenSet = await withTimeLimit(
        client.refresh(refreshToken, signal),
        refreshTokenTimeout,
        signal,
        () =>
          new TokenRefreshTimeoutError(
            `take more then refreshTokenTimeout: ${refreshTokenTimeout}ms`,
          ),
      );
      const { access_token, refresh_token, id_token, expires_in } = tokenSet;

      if (!access_token || !refresh_token || !id_token || typeof expires_in !== "number") {
        throw new InvalidTokenSetError("The identity server's answer lacks tokens");
      }

      this.estimateTimeSkew(begin, tokenSet);

      // Writes the same values back to the same object, so that the type says they are present. A
      // spread would copy own properties only and could lose a claims method that sits on a
      // prototype.
      return Object.assign(tokenSet, { access_token, refresh_token, id_token });
    } catch (error) {
      // The refusal is known by its text; as an InvalidGrantError it makes refreshWithRetry wait
      // for another token instead of trying the same one again.
      if (isErrorObject(error) && error.message.includes("invalid_grant")) {
        throw new InvalidGrantError(error.message);
      }

      throw error;
    }
  }

  /** Only the request itself counts: before it there may have been hours without a network. */
  private estimateTimeSkew(begin: number, tokenSet: TokenSet) {
    const issuedAt = tokenSet.claims()?.iat;

    if (issuedAt !== undefined) {
      // Compares the issue time with the middle of the request: the sum of two times in
      // milliseconds, divided by 2,000, is their mean in seconds. Begun at 10,000 and ended at
      // 14,000 gives 12; issued at 9, the skew is 3.
      this.timeSkew = Math.floor((begin + Date.now()) / 2_000) - issuedAt;
      this.dependencies.logger?.info(
        `Estimated time difference between client and server is ${this.timeSkew} seconds`,
      );
    }
  }

  private async waitForNetwork(signal: AbortSignal) {
    const { getNetworkStatusIterator, healthCheckUrl, agent } = this.dependencies;
    const iterator = getNetworkStatusIterator(
      healthCheckUrl,
      agent,
      healthCheckRequestTimeout,
      healthCheckInterval,
    );
    this.networkStatusIterator = iterator;
    const abortion = rejectPromiseBy(signal);
    let offlineCount = 0;

    try {
      for (;;) {
        const { done, value } = await Promise.race([iterator.next(), abortion]);

        // An iterator that ends without an answer counts as online, and the request itself then
        // has to show it.
        if (done || value.online) {
          return;
        }

        offlineCount += 1;

        // Thirty offline answers are put up with; the 31st ends this attempt, which
        // refreshWithRetry then treats like another failed request.
        if (offlineCount > healthCheckRetryMaxTimes) {
          throw new NetworkUnavailableError(
            `Retries ping ${healthCheckUrl} ${healthCheckRetryMaxTimes} times, every ${healthCheckInterval / 1_000}s for ${offlineCount} times, but still failed`,
          );
        }
      }
    } finally {
      if (this.networkStatusIterator === iterator) {
        await this.stopNetworkStatusIterator("refreshWithRetry()");
      }
    }
  }
}
