import { createHash } from "node:crypto";
import { request as httpRequest } from "node:http";
import { request as httpsRequest } from "node:https";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { isEqual } from "es-toolkit";
import { isObject, noop } from "#core/utilities/values/defined.ts";
import { tryLock } from "#desktop/main/system/file-lock.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { createConnections } from "./connections.ts";
import type { ExecCredential } from "./exec-plugin.ts";
import { keepTokens } from "./keep-tokens.ts";
import { type OidcProvider, readOidcProviders } from "./kubeconfig.ts";

/** In seconds. A token that ends so soon may have ended when it arrives. Kubectl renews its login then, too. */
const shortestRest = 10;

/** In seconds, at most. By so much sooner we renew a login, lest kubectl spends the same refresh token meanwhile. */
const longestLead = 60;

type Claims = { readonly exp?: number; readonly iat?: number; readonly sub?: string };

const readClaims = (token: string | undefined): Claims => {
  try {
    const [, claims = ""] = (token ?? "").split(".");

    return JSON.parse(Buffer.from(claims, "base64url").toString());
  } catch {
    return {};
  }
};

/** How many seconds a token lasts from now on, and did at first. */
const readTimes = (token: string | undefined) => {
  const { exp = 0, iat = exp } = readClaims(token);

  return { rest: exp - Date.now() / 1_000, life: exp - iat };
};

const isValid = (token: string | undefined) => readTimes(token).rest > shortestRest;

const isFresh = (token: string | undefined) => {
  const { rest, life } = readTimes(token);

  return rest > shortestRest + Math.min(life / 10, longestLead);
};

const ask = async (
  address: string,
  authorities: string | undefined,
  form?: Readonly<Record<string, string>>,
): Promise<Record<string, string>> => {
  const begin = address.startsWith("https:") ? httpsRequest : httpRequest;
  const { promise, resolve, reject } = Promise.withResolvers<import("node:http").IncomingMessage>();
  begin(address, {
    method: form ? "POST" : "GET",
    headers: form ? { "content-type": "application/x-www-form-urlencoded" } : {},
    agent: createConnections({
      server: address,
      proxy: undefined,
      serverName: undefined,
      isUnverified: false,
      authorities,
      certificate: undefined,
      key: undefined,
    }),
    timeout: 15_000,
  })
    .on("response", resolve)
    .on("error", reject)
    .on("timeout", () => reject(new Error(`${new URL(address).origin} does not answer`)))
    .end(form && String(new URLSearchParams(form)));
  const answer = await promise;
  const body = await text(answer);

  if (answer.statusCode !== 200) {
    throw Object.assign(
      new Error(`${new URL(address).origin} answered with ${answer.statusCode}`),
      // Issuers say by this that they will never take the token again.
      { status: answer.statusCode, isFinal: body.includes('"invalid_grant"') },
    );
  }

  return JSON.parse(body);
};

/** Waits until no other process renews a login of the same issuer. Gives the function that lets the next one. */
const waitForTurn = async (folder: string, issuer: string) => {
  const path = join(folder, `${createHash("sha256").update(issuer).digest("hex")}.lock`);
  let end = tryLock(path);

  while (!end) {
    await setTimeout(50);
    end = tryLock(path);
  }

  return end;
};

const isRefusal = (error: unknown) => [400, 401, 403].includes(getErrorStatus(error) ?? 0);

const isFinal = (error: unknown) => isObject(error) && "isFinal" in error && error.isFinal === true;

/** In milliseconds. Kubectl may have renewed the login just before, and still be writing it. */
const pausesAfterRefusal = [200, 1_000];

/**
 * Logs in by the token that a provider has given, and has it renewed once that has ended. Other clusters, and
 * kubectl, may have the same login, and many issuers take a refresh token only once.
 */
export const createOidcLogin = (
  provider: OidcProvider,
  {
    kubeconfig,
    readAnew,
    folderForLocks,
    getKubeconfigs,
  }: {
    readonly kubeconfig: string;
    /** Gives what the kubeconfig says now. */
    readonly readAnew: () => Promise<OidcProvider | undefined>;
    readonly folderForLocks: string;
    /** All that the application knows. */
    readonly getKubeconfigs: () => readonly string[];
  },
) => {
  const { issuer = "", clientId, clientSecret, authorities } = provider;
  let { idToken, refreshToken } = provider;
  /** What the kubeconfig had last. It may stay there though it has been used. */
  let seen = provider;
  /** Why a refresh token is of no use any more. Issuers may lock out who goes on to send it. */
  let end: { readonly refreshToken: string | undefined; readonly reason: Error } | undefined;
  let renewing: Promise<ExecCredential> | undefined;

  const getAllKubeconfigs = () => new Set([kubeconfig, ...getKubeconfigs()]);

  /** Whether it is a later copy of this login. Kubectl renews only that of the user whom it has asked for. */
  const isNewer = (other: OidcProvider) => {
    const { sub } = readClaims(idToken);

    return (
      sub !== undefined &&
      sub === readClaims(other.idToken).sub &&
      other.issuer === issuer &&
      other.clientId === clientId &&
      readTimes(other.idToken).rest > readTimes(idToken).rest
    );
  };

  const takeKept = async () => {
    const kept = await readAnew().catch(() => undefined);

    if (kept?.refreshToken && !isEqual(kept, seen)) {
      seen = kept;
      ({ idToken, refreshToken } = kept);
    }

    for (const each of getAllKubeconfigs()) {
      for (const other of await readOidcProviders(each).catch(() => [])) {
        if (other.refreshToken && isNewer(other)) {
          ({ idToken, refreshToken } = other);
        }
      }
    }
  };

  const exchange = async () => {
    if (!refreshToken || !issuer) {
      throw new Error("The login has expired, and the kubeconfig has nothing to renew it by");
    }

    const used = refreshToken;
    const address = `${issuer.replace(/\/$/, "")}/.well-known/openid-configuration`;
    const { token_endpoint: endpoint = "" } = await ask(address, authorities);
    const given = await ask(endpoint, authorities, {
      grant_type: "refresh_token",
      refresh_token: used,
      client_id: clientId ?? "",
      ...(clientSecret && { client_secret: clientSecret }),
    });

    if (!given.id_token) {
      throw new Error(`${issuer} gave no new token`);
    }

    idToken = given.id_token;
    refreshToken = given.refresh_token ?? used;

    await keepTokens(getAllKubeconfigs(), used, { idToken, refreshToken });
  };

  const exchangeOrTakeKept = async () => {
    const used = refreshToken;

    if (end && end.refreshToken === used) {
      throw end.reason;
    }

    try {
      await exchange();
    } catch (error) {
      if (!isRefusal(error)) {
        throw error;
      }

      for (const pause of pausesAfterRefusal) {
        await setTimeout(pause);
        await takeKept();
      }

      if (refreshToken === used) {
        const reason = new Error("The login has expired", { cause: error });
        end = isFinal(error) ? { refreshToken: used, reason } : undefined;

        throw reason;
      }

      if (!isValid(idToken)) {
        await exchange();
      }
    }
  };

  const renew = async (): Promise<ExecCredential> => {
    const endTurn = await waitForTurn(folderForLocks, issuer);

    try {
      await takeKept();

      if (!isFresh(idToken)) {
        await exchangeOrTakeKept();
      }

      return { token: idToken ?? "" };
    } finally {
      endTurn();
    }
  };

  const renewOnce = () => {
    renewing ??= renew().finally(() => {
      renewing = undefined;
    });

    return renewing;
  };

  return {
    get: async (): Promise<ExecCredential> => {
      if (!isValid(idToken)) {
        return renewOnce();
      }

      if (!isFresh(idToken)) {
        renewOnce().catch(noop);
      }

      return { token: idToken ?? "" };
    },
    /** The cluster has refused what `get` gave. */
    renew: async (): Promise<void> => {
      if (!isValid(idToken)) {
        await renewOnce();
      }
    },
  };
};
