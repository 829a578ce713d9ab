import { retry } from "es-toolkit";
import { computed } from "mobx";
import type { TokenClaims } from "#core/account/contracts.ts";
import { decodeJwt } from "#core/utilities/parsers/jwt.ts";
import {
  getStoreInitializer,
  type InitializeElectronSyncStore,
  ObservableSyncStore,
  type SyncStoreOptions,
} from "#storage/configuration-stores/synced-stores/contracts.ts";
import { isEncryptionError } from "#storage/secrets/contracts.ts";
import { type Fetch, refreshTokens } from "./refresh-tokens.ts";

/** The tokens that the identity server gives a user who signs in. */
export type Tokens = {
  readonly access_token: string;
  readonly id_token: string;
  readonly refresh_token: string;
};

type AuthTokenModel = Tokens & {
  /** When a process last asked for new tokens, in milliseconds since the epoch. */
  readonly refresh_trigger: number;
  /** Whether the identity server has refused the refresh token. */
  readonly refreshTokenInvalidGrant: boolean;
};

export const authTokenStoreName = "auth-token-store";

export const defaultAuthTokenModel: AuthTokenModel = {
  access_token: "",
  id_token: "",
  refresh_token: "",
  refresh_trigger: 0,
  refreshTokenInvalidGrant: false,
};

export const logPrefix = "[OSTREL-PLATFORM-EXTENSION-SDK]";

const decodeOrWarn = (token: string, name: string): TokenClaims | undefined => {
  if (!token) {
    return undefined;
  }

  try {
    return decodeJwt<TokenClaims>(token);
  } catch (error) {
    console.warn(`${logPrefix}: error getting decoded ${name}`, error);

    return undefined;
  }
};

/** The claims of a token, or null where it is none. */
export const getDecodedAccessToken = (token: string): TokenClaims | null =>
  decodeOrWarn(token, "token") ?? null;

/** How many seconds early a token counts as expired: clocks differ a little, and a request takes its time. */
export const usualMargin = 5;

const isPast = (claims: TokenClaims | undefined, marginInSeconds: number) =>
  claims?.exp !== undefined && (claims.exp - marginInSeconds) * 1_000 < Date.now();

/** The tokens of the signed-in user, the same in every process. */
export class AuthTokenStore extends ObservableSyncStore<AuthTokenModel> {
  private readonly accessClaims = computed(() => decodeOrWarn(this.access_token, "token"));
  private readonly idClaims = computed(() => decodeOrWarn(this.id_token, "id token"));

  get access_token(): string {
    return this.model.access_token;
  }

  get id_token(): string {
    return this.model.id_token;
  }

  get refresh_token(): string {
    return this.model.refresh_token;
  }

  get refreshTriggerObservable(): number {
    return this.model.refresh_trigger;
  }

  get refreshTokenInvalidGrant(): boolean {
    return this.model.refreshTokenInvalidGrant;
  }

  /** Whether a user is signed in. */
  get authenticated(): boolean {
    return Boolean(this.access_token);
  }

  get decodedToken(): TokenClaims | undefined {
    return this.accessClaims.get();
  }

  get decodedIdToken(): TokenClaims | undefined {
    return this.idClaims.get();
  }

  get userId(): string | undefined {
    return this.decodedToken?.sub;
  }

  get preferred_username(): string | undefined {
    return this.decodedToken?.preferred_username;
  }

  /** Signs the user out, in every process. */
  clear(): Promise<void> {
    return this.update({ ...defaultAuthTokenModel });
  }

  updateToken(tokens: Partial<Tokens>): Promise<void> {
    const { refresh_token, refreshTokenInvalidGrant } = this.store.getModel();

    return this.change({
      ...tokens,
      refreshTokenInvalidGrant: tokens.refresh_token === refresh_token && refreshTokenInvalidGrant,
    });
  }

  triggerRefreshToken(): Promise<void> {
    return this.change({ refresh_trigger: Date.now() });
  }

  updateRefreshTokenInvalidGrant(refreshTokenInvalidGrant: boolean): Promise<void> {
    return this.change({ refreshTokenInvalidGrant });
  }

  isExpired(marginInSeconds = usualMargin): boolean {
    return isPast(this.decodedToken, marginInSeconds);
  }

  isIdTokenExpired(marginInSeconds = usualMargin): boolean {
    return isPast(this.decodedIdToken, marginInSeconds);
  }

  isAccessTokenValid(): boolean {
    return Boolean(this.decodedToken);
  }

  isIdTokenValid(): boolean {
    return Boolean(this.decodedIdToken);
  }

  nonExpiredAccessTokenExists(): boolean {
    return this.isAccessTokenValid() && !this.isExpired();
  }

  nonExpiredIdTokenExists(): boolean {
    return this.isIdTokenValid() && !this.isIdTokenExpired();
  }

  /** Waits for an access token that is still good, for a quarter of a minute. */
  getDecodedToken(): Promise<TokenClaims | undefined> {
    return retry(
      async () => {
        if (this.isExpired()) {
          throw new Error("accessToken is expired");
        }

        return this.decodedToken;
      },
      { retries: 19, delay: (attempts) => Math.min(100 * 2 ** attempts, 1_000) },
    );
  }

  /** Asks the identity server for new tokens: the one that gave the refresh token, unless another is named. */
  async refresh(fetch: Fetch, issuer?: string, clientId?: string): Promise<void> {
    if (!this.refresh_token) {
      throw new Error("Refresh token missing.");
    }

    const { iss, azp } = decodeJwt<{ readonly iss?: string; readonly azp?: string }>(
      this.refresh_token,
    );
    const { access_token, refresh_token, id_token } = await refreshTokens(fetch, {
      refreshToken: this.refresh_token,
      userId: this.userId,
      clientId: clientId ?? azp ?? "",
      tokenEndpoint: `${issuer ?? iss}/protocol/openid-connect/token`,
    });

    await this.updateToken({ access_token, refresh_token, id_token });
  }
}

const initialize = getStoreInitializer(authTokenStoreName, defaultAuthTokenModel, AuthTokenStore, {
  preferEncryption: true,
});

export const initializeAuthTokenStore = async (
  initializeStore: InitializeElectronSyncStore,
  options: SyncStoreOptions,
): Promise<AuthTokenStore> => {
  try {
    return await initialize(initializeStore, options);
  } catch (error) {
    console.error(`${logPrefix} AuthTokenStore initialize error`, error);

    if (isEncryptionError(error)) {
      console.error(`${logPrefix} ${error.message} for ${authTokenStoreName}`);
    }

    throw error;
  }
};
