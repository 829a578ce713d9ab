/*
 * Builds what a request needs to reach a cluster: address, agent and headers. A context from the
 * kubeconfig goes through its exec plugin or OIDC login, if it has one, and `build` joins it with
 * the credential that comes back. Connections, plugin and result are kept while what they are made
 * of stays equal, so calls with nothing changed get the same `Access` object, which `renew` relies
 * on.
 */
import type { Agent } from "node:http";
import { isEqual, memoize } from "es-toolkit";
import { createConnections, getPort } from "./connections.ts";
import { createExecPlugin, type ExecCredential } from "./exec-plugin.ts";
import { type Context, followContext, readContext } from "./kubeconfig.ts";
import { createOidcLogin } from "./oidc-login.ts";

/** The address of a cluster, and all that it takes to reach it as the user. */
export type Access = {
  readonly server: URL;
  readonly agent: Agent;
  readonly headers: Readonly<Record<string, string | string[]>>;
  /** The server that this one leads to. Another host or port is shown nothing of the user. */
  readonly follow: (origin: string) => Access;
};

/** Makes a value anew only when what it is made of has changed. */
const keepWhileEqual = <Source, Value>(make: (source: Source) => Value) => {
  // Only the latest is held, so going back to an earlier source makes its value again.
  let last: { readonly source: Source; readonly value: Value } | undefined;

  return (source: Source): Value => {
    if (!last || !isEqual(last.source, source)) {
      last = { source, value: make(source) };
    }

    return last.value;
  };
};

const getAuthorization = ({ username, password, token }: Context, credential?: ExecCredential) => {
  // A token from the plugin goes before that of the kubeconfig, and either goes before a password.
  // A username `ann` alone is encoded as `ann:`.
  const bearer = credential?.token ?? token;

  if (bearer) {
    return { authorization: `Bearer ${bearer}` };
  }

  return username || password
    ? {
        authorization: `Basic ${Buffer.from(`${username ?? ""}:${password ?? ""}`).toString("base64")}`,
      }
    : {};
};

export type AccessFinder = {
  readonly get: () => Promise<Access>;
  /** The cluster no longer takes this one. Gives another, or the same when there is none. */
  readonly renew: (refused: Access) => Promise<Access>;
};

export const createAccessFinder = ({
  kubeconfig,
  contextName,
  folderForLocks,
  getKubeconfigs,
}: {
  readonly kubeconfig: string;
  readonly contextName: string;
  readonly folderForLocks: string;
  readonly getKubeconfigs: () => readonly string[];
}): AccessFinder => {
  const context = followContext(kubeconfig, contextName);
  const getConnections = keepWhileEqual(createConnections);
  const getPlugin = keepWhileEqual((values: Context) =>
    values.exec
      ? createExecPlugin(values.exec, values, kubeconfig)
      : values.oidc &&
        createOidcLogin(values.oidc, {
          kubeconfig,
          readAnew: async () => (await readContext(kubeconfig, contextName)).values.oidc,
          folderForLocks,
          getKubeconfigs,
        }),
  );

  const build = keepWhileEqual(
    ({ values, credential }: { values: Context; credential?: ExecCredential }): Access => {
      // Tokens aren't among these, so a new one changes the headers but keeps the open
      // connections, while a new certificate needs a new agent.
      const settings = {
        server: values.server,
        proxy: values.proxy,
        serverName: values.serverName,
        isUnverified: values.isUnverified,
        authorities: values.authorities,
        certificate: credential?.clientCertificateData ?? values.certificate,
        key: credential?.clientKeyData ?? values.key,
      };
      const headers = { ...getAuthorization(values, credential), ...values.impersonated };
      const stranger = { serverName: undefined, certificate: undefined, key: undefined };

      const reach = (server: URL, agent: Agent, isKnown: boolean): Access => ({
        server,
        agent,
        headers: isKnown ? headers : {},
        follow: memoize((origin) => {
          const next = new URL(origin);

          if (origin === server.origin) {
            return reach(next, agent, isKnown);
          }

          // A step from HTTPS down to HTTP makes even the same host and port a stranger. From HTTP
          // up to HTTPS on the same port 8443 the user stays known, but not from port 80 to 443.
          const isSafe = next.protocol === "https:" || server.protocol === "http:";
          const isSame = next.hostname === server.hostname && getPort(next) === getPort(server);
          // Once lost, this doesn't come back: a stranger that leads to the first server again
          // still gets no headers there.
          const staysKnown = isKnown && isSafe && isSame;
          const further = { ...settings, ...(!staysKnown && stranger), server: origin };

          return reach(next, createConnections(further), staysKnown);
        }),
      });

      return reach(new URL(values.server), getConnections(settings), true);
    },
  );

  const find = async (values: Context) => {
    const credential = await getPlugin(values)?.get();

    return build({ values, ...(credential && { credential }) });
  };

  return {
    get: async () => find(await context.get()),
    renew: async (refused) => {
      const values = await context.refresh();
      const current = await find(values);

      // Another request may have renewed already, or the kubeconfig may have changed, and then the
      // plugin needn't renew. Comparing the objects is enough, as `build` gives the same one for
      // equal input.
      if (current !== refused) {
        return current;
      }

      await getPlugin(values)?.renew();

      return find(values);
    },
  };
};
