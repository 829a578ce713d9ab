import { once } from "node:events";
import { request } from "node:https";
import { resolve } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { result } from "#core/utilities/results/result.ts";
import { runProgram } from "#desktop/main/system/run-program.ts";
import { kubeJsonApiInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { kubectlApplyAllInjectionToken } from "#kube/manifests/contracts.ts";
import { readKubeconfig } from "#test/cluster/kubeconfigs.ts";
import { startStandIn } from "#test/cluster/stand-in/start-stand-in.ts";
import { startAccount } from "#test/platform/start-account.ts";
import { startPlatform } from "#test/platform/start-platform.ts";
import { substitute } from "#testing/overrides.ts";
import {
  installClusterConnectInjectionToken,
  quarnAgentTemplateUrlInjectionToken,
} from "./contracts.ts";
import { installClusterConnectFeature } from "./page/feature.ts";

/**
 * Resolved from the working directory, so the tests must run where resources lies, with the binary
 * for this system present.
 */
const kubectl = resolve(`resources/binaries/client/${process.platform}/${process.arch}/kubectl`);

it.each([
  ["installs the agent with all that it needs", "", result.ok("install success"), 1],
  [
    "shares nothing when a part of it is missing afterwards",
    "ostrel-spaces-view",
    result.error("install failed"),
    0,
  ],
])("%s", async (_, left, outcome, clusterCount) => {
  const [platform, cluster] = await Promise.all([startPlatform(), startStandIn()]);
  onTestFinished(platform.stop);
  onTestFinished(cluster.stop);
  const { window, signIn } = await startAccount(platform.environment);
  await signIn("id-of-anna");
  registerFeature(window, fetchWindowFeature, installClusterConnectFeature);
  substitute(
    window,
    quarnAgentTemplateUrlInjectionToken,
    `${platform.environment.OSTREL_PLATFORM_API}/quarn-agent/v2/quarn-agent.yml`,
  );
  const { server, login } = readKubeconfig(cluster.kubeconfig);

  substitute(window, kubectlApplyAllInjectionToken, async ({ resources }) => {
    const manifests = resources.join("\n---\n").split("\n---\n");
    // Removes the document in which this name stands directly before the rules, which is the role
    // itself. Bindings that merely mention the name stay. An empty name removes nothing.
    const input = manifests.filter((each) => !left || !each.includes(`name: ${left}\nrules`));

    const output = await runProgram(
      kubectl,
      [`--kubeconfig=${cluster.kubeconfig}`, "apply", "-f", "-"],
      { input: input.join("\n---\n") },
    );

    return output === undefined ? result.error("kubectl failed") : result.ok(output);
  });
  // The check uses nothing but get, so the rest of the API is left out.
  substitute(window, kubeJsonApiInjectionToken, {
    get: async (path: string) => {
      const asked = request(new URL(path, server), login).end();
      const [response] = await once(asked, "response");
      response.resume();
      // A missing object answers with another status. The failed expectation then rejects get,
      // which the check counts as a missing part, and the test itself goes on.
      expect(response.statusCode).toBe(200);
    },
  } as never);

  const install = window.inject(installClusterConnectInjectionToken);
  expect(await install({ id: "c1", name: "prod" }, "shop", "eu")).toEqual(outcome);
  const shop = platform.records.spaces.find(({ name }) => name === "shop");
  // After a failure the space is still there, but without the cluster.
  expect(shop?.clusters).toHaveLength(clusterCount);
});
