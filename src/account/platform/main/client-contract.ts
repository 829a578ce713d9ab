import type { AxiosRequestConfig, AxiosStatic } from "axios";
import type { TokenClaims } from "#core/account/contracts.ts";

export type RequestOptions = AxiosRequestConfig & {
  /** Leaves the user's token out. */
  readonly unauthenticated?: boolean;
};

type WithoutBody = (url: string, options?: RequestOptions) => Promise<unknown>;
type WithBody = (url: string, body?: unknown, options?: RequestOptions) => Promise<unknown>;

type Verbs = {
  readonly get: WithoutBody;
  readonly head: WithoutBody;
  readonly delete: WithoutBody;
  readonly post: WithBody;
  readonly put: WithBody;
  readonly patch: WithBody;
};

/** The HTTP client, whose requests are made in the name of the signed-in user and answer the body. */
export type PlatformFetch = Omit<AxiosStatic, keyof Verbs> & Verbs;

/** The part of the platform client that services need. */
export type ServiceClient = {
  readonly apiEndpointAddress: string;
  readonly keyCloakAddress: string;
  readonly keycloakRealm: string;
  readonly fetch: PlatformFetch;
  readonly getDecodedAccessToken: () => Promise<TokenClaims | undefined>;
};
