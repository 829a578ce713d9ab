/*
 * Follows a shared link to its cluster and page. The handler that is added to the router puts the
 * link together again from its matched parts and hands it to the navigation, which reads it,
 * checks that its page exists and has the cluster searched for over a channel. A cluster that is
 * found is revealed in the navigator and, if the link asks for it, connected and shown in a tab.
 * Links that can't be followed end as errors, which the handler shows, while a cluster missing
 * here can end in an offer to add its kubeconfig.
 */
import {
  connectClusterForLinkInjectionToken,
  openAddKubeconfigDialogInjectionToken,
} from "#catalog/clusters/contracts.ts";
import {
  revealInNavigatorInjectionToken,
  startWatchingForChildrenInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { clusterOverviewPath } from "#kube/clusters/entities/contracts.ts";
import {
  entityApiVersion,
  requestEntitiesWithKindInjectionToken,
} from "#kube/entities/contracts.ts";
import {
  kubernetesResourceComponentInjectionToken,
  showTabInjectionToken,
} from "#resources/tabs/contracts.ts";
import { ostrelProtocolRouterInjectionToken } from "#shell/url-router/contracts.ts";
import { ostrelSpaceKind, ostrelSpacesRootKind } from "#spaces/catalog/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import {
  getNavigateToSharedEntityIdChannel,
  isValidConnectionType,
  isValidFrame,
  navigateToSharedUrlInjectionToken,
  type SharedClusterMatch,
  type SharedPlace,
} from "../contracts.ts";

const linkPattern = /^\/open\/([^/]+)\/([\w-]+)\/([^/]+)(\/.*)?$/;

/** Nothing for a link that leads nowhere. */
const readLink = (link: string): SharedPlace | undefined => {
  // A link that can't be parsed gives an empty path, which doesn't match, so the type and the
  // frame stay undefined.
  const [, connectionType, clusterSpecifier = "", frame, tail = ""] =
    linkPattern.exec(URL.parse(link)?.pathname ?? "") ?? [];

  return isValidConnectionType(connectionType) && isValidFrame(frame)
    ? { connectionType, clusterSpecifier, frame, tail }
    : undefined;
};

/** The list of a kind, whether or not there is a page for it. */
const pathOfKind = /^\/(api|apis\/[a-z0-9.-]+)\/[a-z0-9-]+$/;

/**
 * With the pause below this allows 20 more searches at most (10,000 / 500). Only the pauses are
 * counted, so slow requests make the whole take longer.
 */
const longestSearch = 10_000;
const pauseOfSearch = 500;

/** Finds the cluster of a link. Those of spaces are in the catalog only once somebody has looked there. */
export const findSharedClusterInjectable = make("find-shared-cluster", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const requestEntities = di.inject(requestEntitiesWithKindInjectionToken);
  const delay = di.inject(delayInjectionToken);

  return async (place: SharedPlace): Promise<SharedClusterMatch | undefined> => {
    const { connectionType, clusterSpecifier } = place;
    const find = () =>
      request(getNavigateToSharedEntityIdChannel, { connectionType, clusterSpecifier });
    let match = await find();

    // Only clusters of spaces turn up late, so for all others the first answer is final.
    if (connectionType !== "cohesa") {
      return match;
    }

    const watch = await di.inject(startWatchingForChildrenInjectionToken);

    // Asks for both kinds again in every round, because spaces may turn up only after their root
    // is watched, and their clusters only after that.
    for (let waited = 0; !match && waited < longestSearch; waited += pauseOfSearch) {
      for (const kind of [ostrelSpacesRootKind, ostrelSpaceKind]) {
        for (const { metadata } of await requestEntities({ apiVersion: entityApiVersion, kind })) {
          watch(metadata.uid);
        }
      }

      await delay(pauseOfSearch);
      match = await find();
    }

    return match;
  };
});

export const navigateToSharedUrlInjectable = provide(
  navigateToSharedUrlInjectionToken,
  (di) => async (link) => {
    const place = readLink(link);
    // An empty tail means the overview of the cluster. This needs ||, since ?? would keep the
    // empty string.
    const path = place?.tail || clusterOverviewPath;
    // Paths such as /api/pods or /apis/apps/deployments pass by their form alone. Any other needs
    // a component that is registered for it.
    const hasPage =
      pathOfKind.test(path) ||
      di.injectMany(kubernetesResourceComponentInjectionToken.for(path)).length > 0;

    // Comes before the search, so a bad link fails at once and not after the long wait for spaces.
    if (!place || !hasPage) {
      throw new Error("The link leads nowhere");
    }

    const match = await di.inject(findSharedClusterInjectable)(place);

    if (!match && place.connectionType === "cohesa") {
      // No kubeconfig would help.
      throw new Error(
        "The link leads to a cluster that is shared in a space. Sign in as a member of that space to open it.",
      );
    }

    if (!match) {
      const isWanted = await di.inject(confirmInjectionToken)({
        message: "The link leads to a cluster that you don't have here. Add its kubeconfig?",
        labelOk: "Add kubeconfig",
      });
      // Nothing here returns to the link once the dialog has opened, so it has to be opened again
      // after the kubeconfig is added.
      await (isWanted && di.inject(openAddKubeconfigDialogInjectionToken)());

      return;
    }

    const { clusterId, entityUid } = match;
    const reveal = await di.inject(revealInNavigatorInjectionToken);
    await reveal(entityUid, true);

    // Other frames end with the cluster revealed, and so does a cluster that doesn't get
    // connected. The tab comes only after the connection.
    if (
      place.frame === "cluster" &&
      (await di.inject(connectClusterForLinkInjectionToken)(clusterId))
    ) {
      const showTab = await di.inject(showTabInjectionToken);
      await showTab({ clusterId, resource: path });
    }
  },
);

export const openingOfSharedLinksInjectable = getInjectable({
  id: "opening-of-shared-links",
  tags: [applicationWindowOnly],
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => {
    const showError = di.inject(showCheckedErrorNotificationInjectionToken);

    return {
      run: () => {
        di.inject(ostrelProtocolRouterInjectionToken).addInternalHandler(
          "/open/:connectionType/:clusterSpecifier/:frame",
          async ({ pathname, tail = "" }) => {
            const { connectionType, clusterSpecifier, frame } = pathname;

            try {
              // Hands over a whole link, so that what the router matched goes through the same
              // checks as any other link.
              await di.inject(navigateToSharedUrlInjectionToken)(
                `ostrel://app/open/${connectionType}/${clusterSpecifier}/${frame}${tail}`,
              );
            } catch (error) {
              showError?.(error, "The link could not be opened");
            }
          },
        );
      },
    };
  },
});
