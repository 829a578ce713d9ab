import {
  openNavigatorNodeInjectionToken,
  revealNewEntityInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { showNewCloudAccountInjectionToken } from "./contracts.ts";

export const showNewCloudAccountInjectable = provide(
  showNewCloudAccountInjectionToken,
  (di) => async (kind, id) => {
    const uid = await di.inject(revealNewEntityInjectionToken)(kind, id);

    if (uid) {
      const open = await di.inject(openNavigatorNodeInjectionToken);
      open(uid);
    }
  },
);
