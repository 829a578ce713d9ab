/*
 * Looks at the cluster once a second and keeps a local agent in step with what is deployed there.
 * The agent runs while both the deployment and its secret can be read, is replaced when the token
 * changes, and is stopped when either is gone. The running agent is kept together with the token
 * it was started with, which is what each look compares against.
 */
import { once } from "node:events";
import { request } from "node:https";
import { text } from "node:stream/consumers";
import { readKubeconfig } from "../cluster/kubeconfigs.ts";
import { startAgent } from "./agent.ts";
import type { Relay } from "./relay.ts";

const pathOfNamespace = "/ostrel-platform";

/** Runs the agent of a cluster while it is deployed there, as its nodes would. */
export const startAgentRunner = (kubeconfig: string, relay: Relay) => {
  const { server, login } = readKubeconfig(kubeconfig);
  let agent: (ReturnType<typeof startAgent> & { readonly secret: string }) | undefined;

  const read = async (path: string) => {
    const asked = request(new URL(path, server), { ...login });
    asked.end();
    const [response] = await once(asked, "response");
    const body = await text(response);

    // Any status but 200 counts as absence, so a 404 is an ordinary answer here and not an error.
    return response.statusCode === 200 ? JSON.parse(body) : undefined;
  };

  const look = async () => {
    const deployment = await read(
      `/apis/apps/v1/namespaces${pathOfNamespace}/deployments/quarn-agent`,
    );
    const kept =
      deployment && (await read(`/api/v1/namespaces${pathOfNamespace}/secrets/quarn-agent-cert`));
    const secret = kept && Buffer.from(kept.data.token, "base64").toString();

    // With nothing deployed and nothing running both sides are undefined, and nothing happens.
    if (secret !== agent?.secret) {
      agent?.stop();
      agent = secret && {
        secret,
        ...startAgent({ getRelay: relay.getAddress, secret, kubeconfig }),
      };
    }
  };

  // The cluster may end first.
  const timer = setInterval(() => look().catch(() => {}), 1_000);

  return {
    stop: () => {
      clearInterval(timer);
      agent?.stop();
    },
  };
};
