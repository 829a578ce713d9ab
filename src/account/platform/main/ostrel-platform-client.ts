/*
 * Sends authenticated HTTP requests to the platform and offers its services on top of them. A
 * service reads `fetch` from the client, whose verbs lead to the private `request`; that one
 * fetches a token, merges the headers and options, calls axios and answers only the body. Failures
 * of every kind leave through a single catch, which logs them and strips the request from axios
 * errors before they are thrown again. The services share the client's settings, which stay as the
 * constructor has set them.
 */
import type { Agent } from "node:http";
import axios, { AxiosError, type AxiosProxyConfig, type AxiosRequestConfig } from "axios";
import { omit, omitBy } from "es-toolkit";
import type { TokenClaims } from "#core/account/contracts.ts";
import { type LogLevel, logLevels } from "#core/logging/contracts.ts";
import { decodeJwt } from "#core/utilities/parsers/jwt.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import type { PlatformFetch, RequestOptions, ServiceClient } from "./client-contract.ts";
import { BusinessService } from "./services/business.ts";
import { DemoClusterService, OstrelDesktopKubeService } from "./services/desktop.ts";
import { InstallationService } from "./services/installation.ts";
import { InvitationService } from "./services/invitation.ts";
import { NotificationService } from "./services/notification.ts";
import { OpenIdConnect } from "./services/open-id-connect.ts";
import { PermissionsService } from "./services/permissions.ts";
import { UserRolesService } from "./services/roles.ts";
import { SpaceService } from "./services/space.ts";
import { SSOService } from "./services/sso.ts";
import { TeamService } from "./services/team.ts";
import { UserService } from "./services/user.ts";

type Options = {
  readonly accessToken?: string;
  /** Goes before a fixed token. */
  readonly getAccessToken?: (url?: string) => Promise<string>;
  /** Lets the platform's own `fetch` make the requests. */
  readonly httpAdapter?: boolean;
  /** False where the agents know the proxies. */
  readonly proxyConfigs?: AxiosProxyConfig | false;
  readonly httpAgent?: Agent;
  readonly httpsAgent?: Agent;
  readonly logLevel?: LogLevel | "silent";
  readonly keyCloakAddress: string;
  readonly keycloakRealm: string;
  readonly apiEndpointAddress: string;
  readonly defaultHeaders?: Readonly<Record<string, string>>;
};

/**
 * Decides how the arguments after the address are read: these verbs take a body before the
 * options, the others take the options at once.
 */
const verbsWithBody = new Set(["post", "put", "patch"]);

const isAuthorization = (header: string) => header.toLowerCase() === "authorization";

/**
 * Used for the debug log only. The user's token is dropped whatever the case of the header's name,
 * and the agents are left out because they are live objects rather than settings.
 */
const describe = ({ headers, ...configuration }: { readonly headers: object }) =>
  JSON.stringify({
    headers: omitBy(headers, (_value, header) => isAuthorization(String(header))),
    ...omit(configuration as Record<string, unknown>, ["proxy", "httpAgent", "httpsAgent"]),
  });

/** An error that is passed on and logged must not know the request, which has the user's token. */
const forgetRequest = (error: unknown) => {
  if (error instanceof AxiosError) {
    // The error is changed in place, so it keeps its class, message and stack for those who check
    // them further up.
    Object.assign(error, { config: undefined, request: undefined });

    if (error.response) {
      // The response refers to the configuration and the request as well, so it is replaced by a
      // copy of the four fields that callers may need. Copying the whole response would bring the
      // token back.
      const { status, statusText, data, headers } = error.response;
      Object.assign(error, { response: { status, statusText, data, headers } });
    }
  }

  return error;
};

/** Asks the platform, in the name of the signed-in user. */
export class OstrelPlatformClient implements ServiceClient {
  readonly accessToken: string | undefined;
  readonly getAccessToken: Options["getAccessToken"];
  readonly httpAdapter: boolean | undefined;
  readonly proxyConfigs: Options["proxyConfigs"];
  readonly httpAgent: Agent | undefined;
  readonly httpsAgent: Agent | undefined;
  readonly logLevel: LogLevel | "silent";
  readonly keyCloakAddress: string;
  readonly keycloakRealm: string;
  readonly apiEndpointAddress: string;
  readonly defaultHeaders: Readonly<Record<string, string>>;
  readonly logger;

  /**
   * These initializers run before the constructor's body, when the client's settings are still
   * undefined. A service may therefore only store the client while it is being constructed, as
   * `Base` does, and must read addresses or `fetch` later.
   */
  readonly user = new UserService(this);
  readonly ostrelDesktopKube = new OstrelDesktopKubeService(this);
  readonly demoCluster = new DemoClusterService(this);
  readonly space = new SpaceService(this);
  readonly roles = new UserRolesService(this);
  readonly team = new TeamService(this);
  readonly permission = new PermissionsService(this);
  readonly invitation = new InvitationService(this);
  readonly business = new BusinessService(this);
  readonly installation = new InstallationService(this);
  readonly sso = new SSOService(this);
  readonly openIDConnect = new OpenIdConnect(this);
  readonly notification = new NotificationService(this);

  constructor(options: Options) {
    if (!options) {
      throw new Error(`Options can not be ${options}`);
    }

    const { accessToken, getAccessToken, logLevel = "silent", defaultHeaders = {} } = options;

    // An empty token counts as none. One of the two sources is enough, and `getToken` prefers the
    // function if both are given.
    if (!accessToken && !getAccessToken) {
      throw new Error(`Both accessToken ${accessToken} or getAccessToken are ${getAccessToken}`);
    }

    this.accessToken = accessToken;
    this.getAccessToken = getAccessToken;
    this.httpAdapter = options.httpAdapter;
    this.proxyConfigs = options.proxyConfigs;
    this.httpAgent = options.httpAgent;
    this.httpsAgent = options.httpsAgent;
    this.logLevel = logLevel;
    this.keyCloakAddress = options.keyCloakAddress;
    this.keycloakRealm = options.keycloakRealm;
    this.apiEndpointAddress = options.apiEndpointAddress;
    this.defaultHeaders = defaultHeaders;

    const logFrom = (level: LogLevel) => (message: string) => {
      // A message is written if its level stands no later in `logLevels` than the chosen one. With
      // the default, "silent", nothing is written at all.
      if (logLevel !== "silent" && logLevels.indexOf(level) <= logLevels.indexOf(logLevel)) {
        console[level === "error" ? "error" : "debug"](message);
      }
    };
    this.logger = { error: logFrom("error"), debug: logFrom("debug") };
  }

  async getToken(url?: string): Promise<string | undefined> {
    return this.getAccessToken ? this.getAccessToken(url) : this.accessToken;
  }

  async getDecodedAccessToken(): Promise<TokenClaims | undefined> {
    // Asks for the token without an address, since the claims aren't meant for one particular
    // request. The services' methods that concern the signed-in user take the name from here.
    const token = await this.getToken();

    return token ? decodeJwt<TokenClaims>(token) : undefined;
  }

  get authHeader(): { readonly Authorization: string } {
    return { Authorization: `Bearer ${this.accessToken}` };
  }

  get fetch(): PlatformFetch {
    const verbs: Partial<Record<string, PlatformFetch["post"]>> = Object.fromEntries(
      ["get", "head", "delete", "post", "put", "patch"].map((verb) => [
        verb,
        (url: string, ...rest: readonly unknown[]) => {
          // For `get(url, options)` the rest is [options], which becomes [undefined, options]; for
          // `post(url, body, options)` it is taken as it is.
          const [body, options] = verbsWithBody.has(verb) ? rest : [undefined, ...rest];

          return this.request(verb, url, body, options as RequestOptions);
        },
      ]),
    );

    // Only the six verbs above add the token. Everything else, including a call of `fetch` itself,
    // goes straight to axios without the client's headers or agents.
    return new Proxy(axios, {
      get: (target, name) =>
        verbs[name as string] ?? Reflect.get(target, name as keyof typeof axios),
    }) as unknown as PlatformFetch;
  }

  private async request(
    verb: string,
    url: string,
    body: unknown,
    { headers, unauthenticated, ...options }: RequestOptions = {},
  ): Promise<unknown> {
    const { logger } = this;
    const name = verb.toUpperCase();

    try {
      logger.debug(`${name} ${url}`);
      // Asked anew for each request, so a client that lives long doesn't keep an expired token if
      // its source renews them. An unauthenticated request doesn't even wait for one.
      const token = unauthenticated ? undefined : await this.getToken(url);
      // Later entries win: a request's own headers replace the token's, and the default headers
      // replace both. The options come last, so a single request can override the proxy or the
      // agents.
      const configuration = {
        headers: {
          ...(token && { Authorization: `Bearer ${token}` }),
          ...headers,
          ...this.defaultHeaders,
        },
        ...(this.httpAdapter && { adapter: "fetch" }),
        ...(this.proxyConfigs !== undefined && { proxy: this.proxyConfigs }),
        ...(this.httpAgent && { httpAgent: this.httpAgent }),
        ...(this.httpsAgent && { httpsAgent: this.httpsAgent }),
        ...options,
      };
      logger.debug(`request arguments ${describe(configuration)}`);

      // The method and the address can't be overridden by options. An undefined body is left out
      // rather than set, so that it doesn't erase `data` in the options, the only way for a
      // `delete` to send a body.
      const response = await axios.request({
        ...configuration,
        method: verb,
        url,
        ...(body !== undefined && { data: body }),
      } as AxiosRequestConfig);

      // Axios takes any 2xx status for a success by default, but 207 means that some of many items
      // may have failed. It is thrown inside the `try`, so it is logged and stripped like other
      // failures, and its response lets callers count the outcomes.
      if (response.status === 207) {
        const message =
          isObject(response.data) && hasStringProperty(response.data, "error")
            ? response.data.error
            : undefined;

        throw new AxiosError(message, "207", response.config, response.request, response);
      }

      logger.debug(`${name} ${response.status} ${response.statusText} ${url} `);

      return response.data;
    } catch (error) {
      logger.error(`error message: ${(error as Error).message}`);

      if (error instanceof AxiosError && error.response?.data) {
        logger.error(`error response body: ${JSON.stringify(error.response.data)}`);
      }

      // Errors that don't come from axios, such as a failed token lookup or an aborted signal,
      // pass through unchanged.
      throw forgetRequest(error);
    }
  }
}
