/*
 * Feeds the command palette with the pages of the cluster that is current when the entries are
 * asked for. Paths come from the page descriptors of that cluster, or from the standard pages
 * while it has none. Discovery runs beside this and adds aliases to the entries once it has
 * answered. Running an entry opens its path in an ephemeral tab.
 */
import { computed } from "mobx";
import { paletteSourceInjectionToken } from "#catalog/command-palette/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  isAnyKubernetesResourceDescriptor,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
  standardClusterPages,
} from "#kube/clusters/entities/contracts.ts";
import { discoverApiResourcesInjectionToken } from "#kube/discovery/contracts.ts";
import { entitiesWithKindInjectionToken, entityApiVersion } from "#kube/entities/contracts.ts";
import { getNameOfResource } from "#kube/kind-registry/lookups/contracts.ts";
import { currentClusterIdInjectionToken } from "#workspace/main-view/contracts.ts";
import { showEphemeralTabInjectionToken } from "../contracts.ts";

/**
 * Builds the path under which a page is known, without the version: "apps/v1" and "deployments"
 * give "/apis/apps/deployments", while "v1" and "pods" give "/api/pods". A slash in servedIn tells
 * a named group from the core one. The result must equal the path of a descriptor, or the aliases
 * find no entry.
 */
const toPath = ({
  servedIn,
  resource,
}: {
  readonly servedIn: string;
  readonly resource: string;
}) =>
  servedIn.includes("/")
    ? `/apis/${servedIn.slice(0, servedIn.indexOf("/"))}/${resource}`
    : `/api/${resource}`;

/**
 * What is offered while a cluster connects. Else the best match would be the tab of another cluster, which whoever
 * has just chosen this one would open by Enter.
 */
const standardPaths = standardClusterPages
  .flatMap((page) => ("pages" in page ? page.pages : page))
  .map(({ path }) => path);

/** All that the navigator has of the cluster that the user is at. Lists are also found by the names that kubectl takes. */
export const clusterPagesInPaletteInjectable = getInjectable({
  id: "cluster-pages-in-command-palette",
  injectionToken: paletteSourceInjectionToken,
  instantiate: (di) => {
    const pagesOfClusters = [
      kubernetesResourceDescriptorKind,
      kubernetesGenericCrdResourceDescriptorKind,
    ].map((kind) =>
      di.inject(entitiesWithKindInjectionToken, { apiVersion: entityApiVersion, kind }),
    );

    return {
      orderNumber: 20,
      getEntries: () => {
        // Read outside the computed that is returned, so that computed stays with this cluster. To
        // follow a change of cluster, getEntries has to be called again.
        const clusterId = di.inject(currentClusterIdInjectionToken).get();

        if (clusterId === undefined) {
          return computed(() => []);
        }

        const clusterName = di.inject(clusterDisplayNameInjectionToken, clusterId);
        const discovered = asReactive(di.inject(discoverApiResourcesInjectionToken, clusterId)());

        return computed(() => {
          // Undefined until discovery has answered. Then, as after a failed answer, the map is
          // empty and the entries appear without aliases.
          const answer = discovered.get();
          // Subresources are left out, as they are no pages. Versions of one group share a path,
          // so of two that serve the same resource the later one sets the aliases.
          const aliases = new Map(
            answer?.isOk
              ? answer.value
                  .filter(({ subResource }) => subResource === "")
                  .map((served) => [toPath(served), [served.resource, ...served.aliases]])
              : [],
          );

          const known = pagesOfClusters
            .flatMap((pages) => pages.get())
            .filter(isAnyKubernetesResourceDescriptor)
            .filter(({ spec }) => spec.clusterId === clusterId)
            .map(({ spec }) => spec.path);

          // Descriptors of other clusters are filtered out before this count, so they don't keep
          // the standard pages from being offered.
          return (known.length > 0 ? known : standardPaths).map((path) => ({
            id: `page:${path}`,
            title: getNameOfResource(di, path),
            detail: clusterName.get(),
            aliases: aliases.get(path),
            isView: true,
            run: async () =>
              (await di.inject(showEphemeralTabInjectionToken))({ clusterId, resource: path }),
          }));
        });
      },
    };
  },
});
