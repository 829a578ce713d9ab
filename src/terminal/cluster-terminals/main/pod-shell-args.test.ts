import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { result } from "#core/utilities/results/result.ts";
import { getPodInjectionToken } from "#kube/kinds/pod/pod.ts";
import { substitute } from "#testing/overrides.ts";
import { buildPodShellArgsInjectable } from "./pod-shell-args.ts";

it("gives kubectl no option in the place of a pod, which an AI tool may have named", async () => {
  const di = createContainer("main");
  di.register(buildPodShellArgsInjectable);
  substitute(di, getPodInjectionToken, (async () => result.ok({})) as never);
  const build = (podName: string) =>
    di.inject(
      buildPodShellArgsInjectable,
      "some-cluster",
    )({
      kind: "pod",
      kubectlCmd: "attach",
      podName,
      namespace: "shop",
      containerName: "web",
    });

  expect(await build("web-0")).toEqual(["attach", "-i", "-t", "-n", "shop", "-c", "web", "web-0"]);
  await expect(build("-f/tmp/pod.yaml")).rejects.toThrow('There is no pod "-f/tmp/pod.yaml".');
});
