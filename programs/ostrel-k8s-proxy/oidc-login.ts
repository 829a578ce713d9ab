import * as fs from "node:fs";
import { readFile } from "node:fs/promises";
import { request as httpRequest } from "node:http";
import { request as httpsRequest } from "node:https";
import { text } from "node:stream/consumers";
import { parseDocument } from "yaml";
import { writeAtomically } from "#storage/file-system/main/write-atomically.ts";
import { createConnections } from "./connections.ts";
import type { ExecCredential } from "./exec-plugin.ts";
import type { OidcProvider } from "./kubeconfig.ts";
import { tell } from "./tell.ts";

/** In seconds. A token that ends so soon may have ended when it arrives. */
const shortestRest = 10;

const isValid = (token: string | undefined) => {
  try {
    const [, claims = ""] = (token ?? "").split(".");
    const { exp } = JSON.parse(Buffer.from(claims, "base64url").toString());

    return exp > Date.now() / 1_000 + shortestRest;
  } catch {
    return false;
  }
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
    throw new Error(`${new URL(address).origin} answered with ${answer.statusCode}`);
  }

  return JSON.parse(body);
};

/** Keeps the new tokens where kubectl looks for them, too: many servers take a refresh token only once. */
const keepTokens = async (
  kubeconfig: string,
  userName: string,
  tokens: Readonly<Record<string, string | undefined>>,
) => {
  const document = parseDocument(await readFile(kubeconfig, "utf8"));
  const { users } = document.toJS() as { readonly users: readonly { readonly name: string }[] };
  const index = users.findIndex(({ name }) => name === userName);

  for (const [name, token] of Object.entries(tokens)) {
    if (token) {
      document.setIn(["users", index, "user", "auth-provider", "config", name], token);
    }
  }

  await writeAtomically(fs, kubeconfig, String(document));
};

/** Logs in by the token that a provider has given, and has it renewed once that has ended. */
export const createOidcLogin = (provider: OidcProvider, kubeconfig: string) => {
  let { idToken, refreshToken } = provider;
  let renewing: Promise<ExecCredential> | undefined;

  const renew = async (): Promise<ExecCredential> => {
    const { issuer, clientId, clientSecret, authorities, userName } = provider;

    if (!refreshToken || !issuer) {
      throw new Error("The login has expired, and the kubeconfig has nothing to renew it by");
    }

    const address = `${issuer.replace(/\/$/, "")}/.well-known/openid-configuration`;
    const { token_endpoint: endpoint = "" } = await ask(address, authorities);
    const given = await ask(endpoint, authorities, {
      grant_type: "refresh_token",
      refresh_token: refreshToken,
      client_id: clientId ?? "",
      ...(clientSecret && { client_secret: clientSecret }),
    });

    if (!given.id_token) {
      throw new Error(`${issuer} gave no new token`);
    }

    idToken = given.id_token;
    refreshToken = given.refresh_token ?? refreshToken;
    await keepTokens(kubeconfig, userName, {
      "id-token": idToken,
      "refresh-token": refreshToken,
    }).catch((error: Error) => tell(`The new login could not be kept: ${error.message}`));

    return { token: idToken };
  };

  const renewOnce = () => {
    renewing ??= renew().finally(() => {
      renewing = undefined;
    });

    return renewing;
  };

  return {
    get: async (): Promise<ExecCredential> =>
      idToken && isValid(idToken) ? { token: idToken } : renewOnce(),
    /** The cluster has refused what `get` gave. */
    renew: async (): Promise<void> => {
      if (!isValid(idToken)) {
        await renewOnce();
      }
    },
  };
};
