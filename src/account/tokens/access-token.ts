import { type AuthTokenStore, logPrefix, usualMargin } from "./auth-token-store.ts";

export const expiredMessage = "Access token from authTokenStore is expired.";
export const invalidMessage = "Access token from authTokenStore is invalid.";
export const numOfAttempts = 30;
export const maxDelay = 1_000;

type Options = {
  readonly authTokenStore: Pick<
    AuthTokenStore,
    | "isExpired"
    | "isAccessTokenValid"
    | "authenticated"
    | "access_token"
    | "refreshTokenInvalidGrant"
  >;
  readonly delay: (milliseconds: number) => Promise<void>;
  /** Whether the machine sleeps or is offline. */
  readonly getSuspended?: () => boolean;
  readonly getExtensionActivated?: () => boolean;
  /** The address that the token is for. Its path is logged. */
  readonly url?: string | undefined;
  readonly waitFor?: number;
  /** By how many seconds the clock of this computer is ahead of the platform's. */
  readonly getTimeSkew?: () => number;
};

/**
 * Waits until the store holds an access token that is still good. When none comes it gives what is there, and
 * the platform will refuse that.
 */
export const getAccessToken = async ({
  authTokenStore: store,
  delay,
  getSuspended,
  getExtensionActivated = () => true,
  url = "",
  waitFor = 6_000,
  getTimeSkew = () => 0,
}: Options): Promise<string> => {
  const path = URL.parse(url)?.pathname ?? "";

  const findFault = () => {
    if (store.isExpired(usualMargin - getTimeSkew())) {
      return expiredMessage;
    }

    return store.isAccessTokenValid() ? undefined : invalidMessage;
  };

  const waitWhile = async (condition: () => boolean) => {
    while (condition()) {
      await delay(waitFor);
    }
  };

  // Only another sign-in brings new tokens after the refresh token was refused.
  const isHopeless = () => !store.authenticated || store.refreshTokenInvalidGrant;

  const waitForRetry = async (fault: string) => {
    await waitWhile(() => !getExtensionActivated());

    if (isHopeless()) {
      return false;
    }

    console.info(`${logPrefix}: ${fault} retrying ${path}`);

    if (getSuspended) {
      await waitWhile(getSuspended);
    }

    if (store.authenticated) {
      console.info(
        getSuspended
          ? `${logPrefix}: Machine is resumed/online: ${!getSuspended()}, retry getting new access token for ${path}`
          : `${logPrefix}: Error: ${fault} Retrying get new access token, ${path}`,
      );
      await delay(waitFor);
    }

    return true;
  };

  for (let attempt = 1; ; attempt += 1) {
    const fault = findFault();

    if (!fault) {
      return store.access_token;
    }

    if (attempt === numOfAttempts || !(await waitForRetry(fault))) {
      if (store.authenticated) {
        console.warn(
          `${logPrefix}: Couldn't get non expired token in backoff, lets return whatever token we have in that case pathname:${path}`,
          new Error(fault),
        );
      }

      return store.access_token;
    }

    if (findFault()) {
      await delay(Math.min(100 * 2 ** (attempt - 1), maxDelay));
    }
  }
};
