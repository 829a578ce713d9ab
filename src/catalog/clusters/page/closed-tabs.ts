import { getInjectable } from "#core/container/injectable.ts";
import { forgetNamespacesOfClosedTabInjectionToken } from "#kube/namespaces/contracts.ts";
import { onTabCloseInjectionToken } from "#workspace/main-view/contracts.ts";

export const forgetNamespacesOnTabCloseInjectable = getInjectable({
  id: "forget-namespaces-on-tab-close",
  injectionToken: onTabCloseInjectionToken,
  instantiate: (di) => {
    const forget = di.inject(forgetNamespacesOfClosedTabInjectionToken);

    return ({ id }) => forget(id);
  },
});
