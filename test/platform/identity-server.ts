/*
 * Runs an OpenID Connect provider in which signing in means choosing a person from a list.
 * Requests for the list and its answer are handled here, requests for tokens are counted and can
 * be made to fail, and the rest goes to the provider. Access tokens are checked against the key
 * pair that the provider signs with, without asking it. Callers steer later answers by changing
 * the state, which is read anew for each request.
 */
import { createPublicKey, generateKeyPairSync, verify } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import Provider, { interactionPolicy } from "oidc-provider";
import type { Person } from "./people.ts";

const clientId = "ostrel-extension";

/**
 * Part of the issuer's address, and cut off from requests before the provider sees them.
 */
export const pathOfRealm = "/auth/realms/vovuraVarev";

/**
 * Title and body are inserted as they are, so callers escape what they put into them.
 */
export const page = (title: string, body: string) =>
  `<!doctype html><title>${title}</title><style>body{font:16px sans-serif;max-width:30em;margin:4em auto}button{display:block;margin:.5em 0;padding:.6em 1em}</style><h1>${title}</h1>${body}`;

/**
 * "<" becomes "&#60;". Single quotes are left alone, so attributes have to be written with double
 * ones.
 */
export const escapeHtml = (text: string) =>
  text.replace(/[&<>"]/g, (each) => `&#${each.charCodeAt(0)};`);

/** A real identity server, for people who sign in by saying who they are. */
export const createIdentityServer = (address: string, people: readonly Person[]) => {
  // Made anew for each server, so a token from an earlier one does not verify here.
  const { privateKey } = generateKeyPairSync("rsa", { modulusLength: 2048 });
  const publicKey = createPublicKey(privateKey);
  const state = {
    /** Of the access tokens that are issued next, in seconds. */
    lifetime: 300,
    /** What the next requests for tokens are answered with. */
    failures: [] as { readonly status: number; readonly body: object }[],
    /** What the next access tokens say beyond who the user is, such as an organisation's policies. */
    claims: {} as Readonly<Record<string, unknown>>,
    /** How often tokens were asked for. */
    tokenRequests: 0,
  };
  const policy = interactionPolicy.base();
  // Whoever says who they are agrees.
  policy.get("consent")?.checks.remove("native_client_prompt");
  const findPerson = (id: unknown) => people.find((person) => person.id === id);

  const provider = new Provider(`${address}${pathOfRealm}`, {
    clients: [
      {
        client_id: clientId,
        application_type: "native",
        token_endpoint_auth_method: "none",
        grant_types: ["authorization_code", "refresh_token"],
        redirect_uris: ["http://localhost/login"],
      },
    ],
    jwks: { keys: [{ ...privateKey.export({ format: "jwk" }), use: "sig" } as never] },
    cookies: { keys: ["stand-in"] },
    pkce: { required: () => true },
    scopes: ["openid", "offline_access"],
    routes: {
      authorization: "/protocol/openid-connect/auth",
      token: "/protocol/openid-connect/token",
      jwks: "/protocol/openid-connect/certs",
    },
    features: {
      devInteractions: { enabled: false },
      userinfo: { enabled: false },
      resourceIndicators: {
        enabled: true,
        // A client that names no resource gets a token for the API.
        defaultResource: () => `${address}/api`,
        useGrantedResource: () => true,
        // authenticate reads the token as a JWT signed with RS256, so format and algorithm have to
        // agree with it. A changed lifetime applies to tokens issued afterwards.
        getResourceServerInfo: () => ({
          scope: "openid offline_access",
          audience: `${address}/api`,
          accessTokenFormat: "jwt",
          accessTokenTTL: state.lifetime,
          jwt: { sign: { alg: "RS256" } },
        }),
      },
    },
    issueRefreshToken: async () => true,
    // Who signs in once more may be somebody else.
    ttl: { Session: 1, Interaction: 3_600, Grant: 86_400 * 90, RefreshToken: 86_400 * 90 },
    // The session ends after a second, and the tokens have to outlast it.
    expiresWithSession: async () => false,
    interactions: { policy, url: (_ctx, { uid }) => `${pathOfRealm}/interaction/${uid}` },
    // Any id makes an account. Whether it belongs to a known person shows when claims are added
    // and when a token is checked.
    findAccount: (_ctx, id) => ({ accountId: id, claims: () => ({ sub: id }) }),
    extraTokenClaims: (_ctx, token) => {
      // A token without an account looks for false, finds nobody and gets no further claims.
      const person = findPerson("accountId" in token && token.accountId);

      return (
        person && {
          preferred_username: person.username,
          email: person.email,
          given_name: person.firstName,
          name: person.fullname,
          ...state.claims,
        }
      );
    },
    // Grants everything as soon as it is asked for, so that the provider does not stop for
    // consent, which the page below has no answer to. The grant is saved first, because tokens
    // refer to it by its id.
    loadExistingGrant: async ({ oidc }) => {
      const grant = new oidc.provider.Grant({
        clientId,
        accountId: oidc.session?.accountId as string,
      });
      grant.addOIDCScope("openid offline_access");
      grant.addResourceScope(`${address}/api`, "openid offline_access");
      await grant.save();

      return grant;
    },
    renderError: (ctx, { error, error_description }) => {
      ctx.type = "html";
      ctx.body = page("Sign-in failed", `<p>${error}: ${escapeHtml(error_description ?? "")}`);
    },
  });
  const handle = provider.callback();

  const interact = async (request: IncomingMessage, response: ServerResponse, url: URL) => {
    // Three cases: without the parameter the list is shown, "?as=" denies, and "?as=7" signs in as
    // the person with the id 7.
    const answer = url.searchParams.get("as");

    if (answer === null) {
      const buttons = people.map(
        ({ id, fullname }) =>
          `<button name="as" value="${escapeHtml(id)}">Continue as ${fullname}</button>`,
      );
      response
        .writeHead(200, { "content-type": "text/html; charset=utf-8" })
        .end(
          page(
            "Stand-in platform",
            `<p>Ostrel wants to know who you are.<form>${buttons.join("")}<button name="as" value="">Deny</button></form>`,
          ),
        );

      return;
    }

    // Stores the result and sends the browser back to the authorization request, which then goes
    // on with it.
    await provider.interactionFinished(
      request,
      response,
      answer
        ? { login: { accountId: answer } }
        : { error: "access_denied", error_description: "You have denied it" },
    );
  };

  return {
    state,

    handle: async (request: IncomingMessage, response: ServerResponse, url: URL) => {
      // Counts on being called for addresses within the realm: what is left of them is, for
      // example, "/interaction/abc".
      const path = url.pathname.slice(pathOfRealm.length);

      if (path.startsWith("/interaction/")) {
        return interact(request, response, url);
      }

      if (path.endsWith("/token")) {
        // Counted before a failure is looked for, so failed requests count too. Each takes one
        // entry off the front: two entries fail the next two requests.
        state.tokenRequests += 1;
        const failure = state.failures.shift();

        if (failure) {
          response
            .writeHead(failure.status, { "content-type": "application/json" })
            .end(JSON.stringify(failure.body));

          return;
        }
      }

      // The provider's routes do not include the realm, so it is cut from the address. The
      // original is kept beside it, from which the provider works out where it is mounted.
      Object.assign(request, {
        originalUrl: request.url,
        url: request.url?.slice(pathOfRealm.length),
      });
      await handle(request, response);
    },

    /** The person whom a request is from, by its token. */
    authenticate: ({ headers }: IncomingMessage): Person | undefined => {
      // From "Bearer aaa.bbb.ccc" this takes "aaa.bbb" as what was signed, "bbb" as the payload
      // and "ccc" as the signature.
      const [, signed = "", payload = "", signature = ""] =
        /^Bearer ([^.]+\.([^.]+))\.([^.]+)$/.exec(headers.authorization ?? "") ?? [];

      // Comes before the payload is parsed, so that only what this server has signed is read.
      if (
        !verify("RSA-SHA256", Buffer.from(signed), publicKey, Buffer.from(signature, "base64url"))
      ) {
        return undefined;
      }

      const { sub, exp } = JSON.parse(Buffer.from(payload, "base64url").toString());

      // The expiry is in seconds and the clock in milliseconds. A valid token of somebody who is
      // not among the people gives undefined as well.
      return exp * 1_000 > Date.now() ? findPerson(sub) : undefined;
    },
  };
};
