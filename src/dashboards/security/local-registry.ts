/*
 * Finds the service that a registry address such as "localhost:32000" leads to when a node uses
 * it. The injectable gives one lookup function per cluster, which parses the image name, lists the
 * services and matches address and port against them.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import {
  type LocalRegistryService,
  type ParsedImageName,
  parseImageNameInjectionToken,
} from "#dashboards/registries/contracts.ts";
import { type Service, serviceApiInjectionToken } from "#kube/kinds/service/service.ts";

/** By these, nodes reach registries of their own cluster. From elsewhere they mean something else, or nothing. */
const isAddressOfNode = (registry: string | undefined): registry is string =>
  registry === "localhost" || /^\d+(?:\.\d+){3}$/.test(registry ?? "");

export const findLocalRegistry = (
  services: readonly Service[],
  { registry, port = 443 }: Pick<ParsedImageName, "registry" | "port">,
): LocalRegistryService | undefined => {
  const isOfNodes = registry === "localhost" || registry?.startsWith("127.");

  return services
    .flatMap((service) =>
      service
        .getPorts()
        .filter((each) =>
          isOfNodes
            ? each.nodePort === port
            : each.port === port && service.getClusterIps().includes(registry ?? ""),
        )
        .map((each) => ({
          name: service.getName(),
          namespace: service.getNs() ?? "",
          port: each.port,
        })),
    )
    .at(0);
};

/** The service in the cluster that stands behind the registry of an image, if one does. */
export const getLocalRegistryServiceInjectable = getInjectable({
  id: "get-local-registry-service",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const parseImageName = di.inject(parseImageNameInjectionToken);
    const api = di.inject(serviceApiInjectionToken, clusterId);
    const list = withTryForResult(() => api.list());

    return async (imageId: string): Promise<LocalRegistryService | undefined> => {
      const parsed = parseImageName(imageId);

      // Services are listed anew for each such image, and not at all for ordinary registries. A
      // list that fails counts as empty, so the result is undefined and no error.
      return isAddressOfNode(parsed.registry)
        ? findLocalRegistry(unwrapResultOr(await list(), []), parsed)
        : undefined;
    };
  },
});
