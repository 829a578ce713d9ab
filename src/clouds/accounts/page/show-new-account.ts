import {
  openNavigatorNodeInjectionToken,
  revealInNavigatorInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { entitiesWithKindInjectionToken, entityApiVersion } from "#kube/entities/contracts.ts";
import {
  revealCloudAccountInjectionToken,
  showNewCloudAccountInjectionToken,
} from "./contracts.ts";

const timeToAppear = 10_000;

export const revealCloudAccountInjectable = provide(
  revealCloudAccountInjectionToken,
  (di) => async (kind, id) => {
    const accounts = di.inject(entitiesWithKindInjectionToken, {
      apiVersion: entityApiVersion,
      kind,
    });
    const found = await waitUntilDefined(
      () => accounts.get().find(({ metadata }) => metadata.id === id),
      { signal: AbortSignal.timeout(timeToAppear) },
    );

    if (!found.isOk) {
      return undefined;
    }

    const { uid } = found.value.metadata;
    const reveal = await di.inject(revealInNavigatorInjectionToken);
    await reveal(uid, true);

    return uid;
  },
);

export const showNewCloudAccountInjectable = provide(
  showNewCloudAccountInjectionToken,
  (di) => async (kind, id) => {
    const uid = await di.inject(revealCloudAccountInjectionToken)(kind, id);

    if (uid) {
      const open = await di.inject(openNavigatorNodeInjectionToken);
      open(uid);
    }
  },
);
