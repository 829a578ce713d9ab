import {
  onEntityClickRegistrationInjectionToken,
  onEntityDoubleClickRegistrationInjectionToken,
  onEntityMiddleClickRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isAnyKubernetesResourceDescriptor } from "#kube/clusters/entities/contracts.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";
import { showEphemeralTabInjectionToken, showTabInjectionToken } from "../contracts.ts";

const getClickInjectable = (
  id: string,
  injectionToken: typeof onEntityClickRegistrationInjectionToken,
  showToken: typeof showTabInjectionToken,
) =>
  getInjectable({
    id,
    injectionToken,
    instantiate: (di) => ({
      apiVersion: entityApiVersion,
      kind: "*",
      onClick: async ({ target }) => {
        if (isAnyKubernetesResourceDescriptor(target)) {
          const { clusterId, path } = target.spec;
          const show = await di.inject(showToken);
          await show({ clusterId, resource: path });
        }
      },
    }),
  });

export const previewPageOnClickInjectable = getClickInjectable(
  "preview-cluster-page-on-click",
  onEntityClickRegistrationInjectionToken,
  showEphemeralTabInjectionToken,
);

export const openPageOnDoubleClickInjectable = getClickInjectable(
  "open-cluster-page-on-double-click",
  onEntityDoubleClickRegistrationInjectionToken,
  showTabInjectionToken,
);

export const openPageOnMiddleClickInjectable = getClickInjectable(
  "open-cluster-page-on-middle-click",
  onEntityMiddleClickRegistrationInjectionToken,
  showTabInjectionToken,
);
