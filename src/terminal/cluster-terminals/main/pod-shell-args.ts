import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getPodInjectionToken } from "#kube/kinds/pod/pod.ts";
import type { PodTerminal } from "../contracts.ts";
import { bestShell } from "./container-shell.ts";

export const buildPodShellArgsInjectable = getInjectable({
  id: "build-pod-shell-args",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const getPod = di.inject(getPodInjectionToken, clusterId);

    return async ({ kubectlCmd, podName, namespace, containerName }: PodTerminal) => {
      // To kubectl it would be an option, such as a file that names another pod.
      if (podName.startsWith("-")) {
        throw new Error(`There is no pod "${podName}".`);
      }

      const container = ["-i", "-t", "-n", namespace, "-c", containerName, podName];

      if (kubectlCmd === "attach") {
        return ["attach", ...container];
      }

      const pod = await getPod({ desc: { name: podName, namespace } });
      const runsOnWindows =
        pod.isOk &&
        (pod.value.spec.os?.name ?? pod.value.spec.nodeSelector?.["kubernetes.io/os"]) ===
          "windows";

      return ["exec", ...container, "--", ...(runsOnWindows ? ["powershell"] : bestShell)];
    };
  },
});
