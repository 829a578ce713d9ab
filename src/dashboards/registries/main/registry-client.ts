/*
 * Sends requests to the HTTP API of image registries and obtains the tokens that they demand. A
 * request goes through the API server of a cluster if the image has a registry service there,
 * otherwise straight to the host of the image. An unknown host is first probed for its API
 * version, and what it answers is kept in two sets and a map, which decide whether later requests
 * start with a token. Tokens come from a pull secret, from ECR or without a login, and are not
 * kept here. The address of a token server is checked against that of the registry before it is
 * asked.
 */
import type { Log } from "#core/logging/contracts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { url } from "#core/utilities/parsers/urls.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  getRepositoryPath,
  type LocalRegistryService,
  type ParsedImageName,
  type PullCredentials,
} from "../contracts.ts";
import { type Challenge, parseChallenge } from "./challenges.ts";
import { type Login, parsePullSecret } from "./pull-secrets.ts";
import { readJson } from "./read-json.ts";
import type { RegistryDetector } from "./registry-detector.ts";

export type RegistryClientDependencies = {
  /** The base address of the registry of an image: "https://reg.corp:5000". */
  readonly getRegistryHostUrlFromImageFor: (
    clusterId: string,
  ) => (imageReference: string, localRegistryService?: LocalRegistryService) => string;
  readonly fetch: (address: string, init?: RequestInit) => Promise<Response>;
  readonly fetchFromCluster: (
    clusterId: string,
  ) => (path: string, init?: RequestInit) => Promise<Response>;
  /** Whether a host lies in the user's own network, or is his machine. */
  readonly isPrivateHost: (host: string) => Promise<boolean>;
  readonly getEcrToken: (host: string) => Promise<string | undefined>;
  readonly registryDetector: RegistryDetector;
  readonly parseImageName: (reference: string) => ParsedImageName;
  readonly logError: Log;
  readonly logWarning: Log;
};

/** The reference of an image, with all that it takes to ask its registry. */
export type ImageContext = {
  readonly imageReference: string;
  readonly clusterId: string;
  readonly pullCredentials?: PullCredentials | undefined;
  readonly localRegistryService?: LocalRegistryService | undefined;
};

/**
 * The value follows the scheme in the header as it is, so for Basic it must already be encoded.
 */
type Token = { readonly scheme: "Basic" | "Bearer"; readonly value: string };

/** Registries that never end an answer would otherwise be waited for. In milliseconds. */
const timeLimit = 30_000;

const mostRedirects = 5;

/** By these a token server says that it knows no login by POST. */
const statusesOfMissingPost = [400, 401, 404, 405];

/** Speaks with registries of images, and with those that give tokens for them. */
export class RegistryClient {
  readonly apiVersionHeader: string;
  readonly apiVersionPath: string;
  /**
   * Nothing in this class takes a host out again, and a host in here is refused without a request.
   * Add one only on a clear answer, not on a passing failure.
   */
  readonly invalidRegistryHosts = new Set<string>();
  readonly validRegistryHosts = new Set<string>();
  /** How the hosts want to be asked that answer nobody without a token. */
  readonly tokenRegistryHostParams = new Map<string, Challenge>();
  protected readonly dependencies: RegistryClientDependencies;

  constructor(
    dependencies: RegistryClientDependencies,
    { header, path }: { readonly header: string; readonly path: string },
  ) {
    this.dependencies = dependencies;
    this.apiVersionHeader = header;
    this.apiVersionPath = path;
  }

  isKnownInvalidRegistryHost(host: string): boolean {
    return this.invalidRegistryHosts.has(host);
  }

  isKnownValidRegistryHost(host: string): boolean {
    return this.validRegistryHosts.has(host);
  }

  isKnownTokenOnlyHost(host: string): boolean {
    return this.tokenRegistryHostParams.has(host);
  }

  /** Whether the registry answers some images to anybody, and others only with a token. */
  shouldAuthenticateImageRequestSeparately(host: string, response: Response): boolean {
    // A host that is known to want tokens was already asked with one, so its 401 is passed on
    // instead of starting a second try.
    return response.status === 401 && !this.isKnownTokenOnlyHost(host);
  }

  /** Gives the answer of the registry, whatever its status. */
  async sendApiRequest(
    image: ImageContext,
    path: string,
    options: RequestInit = {},
  ): Promise<Response> {
    const { imageReference, clusterId, localRegistryService } = image;

    // Comes before the host is worked out, so a registry service in the cluster is neither probed
    // nor entered in the sets.
    if (localRegistryService) {
      return this.#askInCluster(clusterId, localRegistryService, path, options);
    }

    const host = this.dependencies.getRegistryHostUrlFromImageFor(clusterId)(imageReference);
    // Throws for a host that is known to be no registry, and when a needed token can't be had. The
    // image request is not sent then.
    const token = await this.validateHostAndGetTokenIfNeeded(host, image);
    // Makes its options anew at each call, so the second try gets a full time limit of its own.
    const send = (withToken?: Token) =>
      this.dependencies.fetch(
        `${host}/${this.apiVersionPath}/${path}`,
        this.getRequestOptions(options, withToken),
      );
    const response = await send(token);

    if (!this.shouldAuthenticateImageRequestSeparately(host, response)) {
      return response;
    }

    try {
      const challenge = parseChallenge(response.headers.get("www-authenticate"));

      // The await keeps a failure of the second request inside this try. Without it the rejection
      // would pass the catch by, and the caller would lose the first answer.
      return await send(await this.getToken(image, host, challenge));
    } catch {
      // Errors of requests may hold what was sent.
      this.dependencies.logError(
        "[OSTREL-SECURITY] Received 401 from registry but could not retry with authentication",
        { host },
      );

      // The body of this 401 has not been read yet, so the caller can still do so.
      return response;
    }
  }

  /** The API server would take a token for the registry for one of its own. */
  #askInCluster(
    clusterId: string,
    { namespace, name, port }: LocalRegistryService,
    path: string,
    options: RequestInit,
  ): Promise<Response> {
    return this.dependencies.fetchFromCluster(clusterId)(
      `/api/v1/namespaces/${namespace}/services/${name}:${port}/proxy/${this.apiVersionPath}/${path}`,
      this.getRequestOptions(options),
    );
  }

  getRequestOptions(options: RequestInit = {}, token?: Token): RequestInit {
    const headers = new Headers(options.headers);

    if (token) {
      headers.set("authorization", `${token.scheme} ${token.value}`);
    }

    // The order decides: a signal among the options replaces the time limit, while the headers
    // come last so that the authorization set above is not lost.
    return { signal: AbortSignal.timeout(timeLimit), ...options, headers };
  }

  async validateHostAndGetTokenIfNeeded(
    host: string,
    image: ImageContext,
  ): Promise<Token | undefined> {
    if (this.isKnownInvalidRegistryHost(host)) {
      throw new Error("Host is not a valid registry");
    }

    // Looked up before the valid hosts, because a host that answered the probe with a 401 and a
    // challenge is in both collections. The other way round, it would be asked without a token.
    const challenge = this.tokenRegistryHostParams.get(host);

    if (challenge) {
      return this.getToken(image, host, challenge);
    }

    return this.isKnownValidRegistryHost(host)
      ? undefined
      : this.validateUnknownHostAndGetTokenIfNeeded(host, image);
  }

  async validateUnknownHostAndGetTokenIfNeeded(
    host: string,
    image: ImageContext,
  ): Promise<Token | undefined> {
    const response = await this.checkApiVersion(host);

    if (response.status !== 401) {
      return undefined;
    }

    const challenge = parseChallenge(response.headers.get("www-authenticate"));

    // Without a readable challenge the host is not remembered as one that wants tokens. Just ECR
    // can still give one then, and a later request goes out bare and is handled by its own 401.
    if (challenge) {
      this.tokenRegistryHostParams.set(host, challenge);
    }

    return this.getToken(image, host, challenge);
  }

  async checkApiVersion(host: string): Promise<Response> {
    const response = await this.dependencies.fetch(
      `${host}/${this.apiVersionPath}/`,
      this.getRequestOptions(),
    );
    // Status and headers are enough here. Cancelling the unread body releases the connection.
    await response.body?.cancel();

    // What a gateway says while the registry is busy tells nothing of the registry.
    if (response.status === 429 || response.status >= 500) {
      // Thrown before the sets are touched, so the host stays unknown and the next request probes
      // it again.
      throw new Error(`The registry answered with status ${response.status}`);
    }

    // Tested whatever the status, so a 401 must carry the header too before its challenge is
    // followed.
    if (response.headers.get("docker-distribution-api-version") !== this.apiVersionHeader) {
      this.invalidRegistryHosts.add(host);

      throw new Error(`Host is not a valid registry for ${this.apiVersionPath}`);
    }

    this.validRegistryHosts.add(host);

    return response;
  }

  /** What the registry is to be shown for an image. Only the registry of a pull secret gets its password. */
  async getToken(
    { imageReference, pullCredentials }: ImageContext,
    host: string,
    challenge: Challenge | undefined,
  ): Promise<Token> {
    const { parseImageName, registryDetector, getEcrToken } = this.dependencies;
    const login =
      pullCredentials &&
      parsePullSecret(imageReference, pullCredentials.encodedCredentials, this.dependencies);

    // A pull secret goes before the token of ECR. If ECR gives none, the challenge is followed as
    // for other registries.
    if (!pullCredentials && registryDetector.getKnownRegistryHostType(host) === "ecr") {
      const value = await getEcrToken(host);

      if (value) {
        return { scheme: "Basic", value };
      }
    }

    // Basic has no way without a login, so it ends in the error below if there is none.
    if (challenge?.scheme === "basic" && login) {
      return { scheme: "Basic", value: encodeLogin(login) };
    }

    if (challenge?.scheme === "bearer") {
      // For the repository path "team/app" this is "repository:team/app:pull", which asks for the
      // right to read and no more.
      const scope = `repository:${getRepositoryPath(parseImageName(imageReference))}:pull`;
      // If the login brings no token, one is asked for without it, which may do for public images.
      // A request that throws ends both.
      const value =
        (login && (await this.authenticateWithCredentials(host, challenge, scope, login))) ||
        (await this.authenticateAnonymously(challenge, scope, host));

      if (value) {
        return { scheme: "Bearer", value };
      }
    }

    throw new Error("Could not authenticate");
  }

  async authenticateWithCredentials(
    host: string,
    challenge: Challenge,
    scope: string,
    login: Login,
  ): Promise<string | undefined> {
    const { realm = "", parameters } = challenge;

    if (!(await this.#mayGiveTokens(realm, host))) {
      return undefined;
    }

    // Later entries of the form win: the scope, the grant type and the login can't be replaced by
    // parameters of the challenge, while the client id can.
    const response = await this.dependencies.fetch(realm, {
      ...this.getRequestOptions({ headers: { accept: "application/json" } }),
      method: "POST",
      // A form would be sent on to wherever the address leads.
      redirect: "manual",
      body: new URLSearchParams({
        client_id: "dfj-kaisg-japaun-pckjhcryj",
        ...parameters,
        scope,
        grant_type: "password",
        ...login,
      }),
    });

    // A redirect is not in the list, so it goes to readToken as an answer that is not ok, and no
    // token comes of it.
    if (!statusesOfMissingPost.includes(response.status)) {
      return readToken(response);
    }

    await response.body?.cancel();

    // The second way is a GET, with the login in the header instead of a form.
    return this.#askForToken(challenge, scope, host, {
      scheme: "Basic",
      value: encodeLogin(login),
    });
  }

  async authenticateAnonymously(
    challenge: Challenge,
    scope: string,
    host: string,
  ): Promise<string | undefined> {
    return this.#askForToken(challenge, scope, host);
  }

  async #askForToken(
    { realm = "", parameters }: Challenge,
    scope: string,
    host: string,
    login?: Token,
  ): Promise<string | undefined> {
    const start = url.parse(realm);

    if (!start.isOk) {
      return undefined;
    }

    for (const [name, value] of Object.entries({ ...parameters, scope })) {
      start.value.searchParams.set(name, value);
    }

    let address = start.value;

    // Counts from 0 to 5, so at most six requests are sent: the first, and five that follow
    // redirects. If the sixth redirects as well, there is no token.
    for (let redirects = 0; redirects <= mostRedirects; redirects += 1) {
      // Checked anew for each address, since a redirect may lead to another host or into the
      // private network.
      if (!(await this.#mayGiveTokens(address.href, host))) {
        return undefined;
      }

      // The login goes to the origin of the realm and is left out once a redirect leads elsewhere.
      // Redirects are followed by hand because both this and the check above need the next address
      // first.
      const response = await this.dependencies.fetch(address.href, {
        ...this.getRequestOptions(
          { headers: { accept: "application/json" } },
          address.origin === start.value.origin ? login : undefined,
        ),
        redirect: "manual",
      });
      const location = response.status >= 300 && response.headers.get("location");

      if (!location) {
        return readToken(response);
      }

      await response.body?.cancel();
      // A location may be relative: "/v2/token" is resolved against the address that was just
      // asked.
      address = new URL(location, address);
    }

    return undefined;
  }

  /** Whoever runs a registry names the address, and could have the user's own network asked for him. */
  async #mayGiveTokens(address: string, host: string): Promise<boolean> {
    const { isPrivateHost, logWarning } = this.dependencies;
    const isPrivate = (each: string) => isPrivateHost(new URL(each).hostname);
    // An address that doesn't parse fails the first test and so doesn't reach new URL, which would
    // throw. A private address passes if the registry is private too, so a public registry can't
    // name one.
    const mayBeAsked =
      mayHearPassword(address, host) && (!(await isPrivate(address)) || (await isPrivate(host)));

    if (!mayBeAsked) {
      logWarning(
        "[OSTREL-SECURITY] The registry gives its tokens at an address that is not secure, or that lies in the user's own network. Continuing without.",
        { host },
      );
    }

    return mayBeAsked;
  }
}

export const encodeLogin = ({ username, password }: Login): string =>
  base64.encode(`${username}:${password}`);

/** Registries that are reached in clear have theirs on this computer or beside it. */
const mayHearPassword = (realm: string, host: string): boolean => {
  const address = url.parse(realm);
  const registry = new URL(host);

  return (
    address.isOk &&
    (address.value.protocol === "https:" ||
      (address.value.protocol === "http:" &&
        registry.protocol === "http:" &&
        address.value.hostname === registry.hostname))
  );
};

const readToken = async (response: Response): Promise<string | undefined> => {
  if (!response.ok) {
    await response.body?.cancel();

    return undefined;
  }

  const { token, access_token } = ((await readJson(response)) ?? {}) as Record<string, unknown>;

  // The first text that is not empty counts: { token: "", access_token: "abc" } gives "abc".
  return [token, access_token].filter(isString).find(Boolean);
};
