/*
 * Turns the list of programs that the build makes into injectables, one for each platform and
 * architecture of a program, which give the SHA-256 digest listed there. The bunches are made as
 * the module loads, and a container knows the digests once they are registered.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { helmBinaryChecksumInjectionToken } from "#helm/program/main/contracts.ts";
import { ostrelK8sProxyBinaryChecksumInjectionToken } from "#kube/connection/main/contracts.ts";
import { kubectlBinaryChecksumInjectionToken } from "#kube/kubectl/contracts.ts";
// biome-ignore lint/plugin: the build makes it, outside the sources
import programs from "../../../resources/programs.json" with { type: "json" };

/**
 * The name must equal `program` in the list exactly; one that isn't there gives an empty bunch. A
 * row for `helm`, `linux` and `x64` gets the id `helm-checksum-for-linux-x64` and is found through
 * `token.for("linux").for("x64")`.
 */
const getChecksums = (name: string, injectionToken: typeof helmBinaryChecksumInjectionToken) =>
  getInjectableBunch(
    programs
      .filter(({ program }) => program === name)
      .map(({ platform, architecture, sha256 }) =>
        getInjectable({
          id: `${name}-checksum-for-${platform}-${architecture}`,
          injectionToken: injectionToken.for(platform).for(architecture),
          instantiate: () => sha256,
        }),
      ),
  );

export const helmChecksumsBunch = getChecksums("helm", helmBinaryChecksumInjectionToken);
export const kubectlChecksumsBunch = getChecksums("kubectl", kubectlBinaryChecksumInjectionToken);
export const k8sProxyChecksumsBunch = getChecksums(
  "ostrel-k8s-proxy",
  ostrelK8sProxyBinaryChecksumInjectionToken,
);
