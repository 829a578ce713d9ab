/*
 * Opens cluster pages from clicks on their entities. One builder makes the handlers for all three
 * gestures, and they differ only in the registration token and in the token that shows the tab.
 */
import {
  onEntityClickRegistrationInjectionToken,
  onEntityDoubleClickRegistrationInjectionToken,
  onEntityMiddleClickRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type ClusterPageSpec,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";
import { showEphemeralTabInjectionToken, showTabInjectionToken } from "../contracts.ts";

const getClickInjectableBunch = (
  id: string,
  injectionToken: typeof onEntityClickRegistrationInjectionToken,
  showToken: typeof showTabInjectionToken,
) => {
  // The kind is part of the id because each gesture is registered twice: without it, both
  // injectables would have the same id.
  const getClickInjectable = (kind: string) =>
    getInjectable({
      id: `${id}-of-${kind}`,
      injectionToken,
      instantiate: (di) => ({
        apiVersion: entityApiVersion,
        kind,
        onClick: async ({ target }) => {
          const { clusterId, path } = target.spec as ClusterPageSpec;
          // Injected on the click and not on registration, so nothing for showing tabs is set up
          // before it is needed.
          const show = await di.inject(showToken);
          await show({ clusterId, resource: path });
        },
      }),
    });

  return getInjectableBunch({
    page: getClickInjectable(kubernetesResourceDescriptorKind),
    customPage: getClickInjectable(kubernetesGenericCrdResourceDescriptorKind),
  });
};

/**
 * Only the single click uses the ephemeral token; double and middle click share
 * `showTabInjectionToken`.
 */
export const previewPageOnClick = getClickInjectableBunch(
  "preview-cluster-page-on-click",
  onEntityClickRegistrationInjectionToken,
  showEphemeralTabInjectionToken,
);

export const openPageOnDoubleClick = getClickInjectableBunch(
  "open-cluster-page-on-double-click",
  onEntityDoubleClickRegistrationInjectionToken,
  showTabInjectionToken,
);

export const openPageOnMiddleClick = getClickInjectableBunch(
  "open-cluster-page-on-middle-click",
  onEntityMiddleClickRegistrationInjectionToken,
  showTabInjectionToken,
);
