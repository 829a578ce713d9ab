import { observable, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { type EntityKind, matchingRegistrationFor } from "#kube/entities/contracts.ts";
import {
  canRenameEntityInjectionToken,
  closeRenamingEntityInjectionToken,
  onEntityRenameInjectionToken,
  onEntityRenameRegistrationInjectionToken,
  renamingEntityIdInjectionToken,
  startRenamingEntityInjectionToken,
} from "../contracts.ts";

export const renamingEntityIdInjectable = getInjectable({
  id: "renaming-entity-id",
  injectionToken: renamingEntityIdInjectionToken,
  instantiate: () => observable.box<string | undefined>(undefined),
});

export const startRenamingEntityInjectable = getInjectable({
  id: "start-renaming-entity",
  injectionToken: startRenamingEntityInjectionToken,
  instantiate: (di) => {
    const renamingEntityId = di.inject(renamingEntityIdInjectable);

    return ({ metadata }) => runInAction(() => renamingEntityId.set(metadata.uid));
  },
});

export const closeRenamingEntityInjectable = getInjectable({
  id: "close-renaming-entity",
  injectionToken: closeRenamingEntityInjectionToken,
  instantiate: (di) => {
    const renamingEntityId = di.inject(renamingEntityIdInjectable);

    return () => runInAction(() => renamingEntityId.set(undefined));
  },
});

export const getEntityRenameRegistrationsInjectable = getInjectable({
  id: "get-entity-rename-registrations",
  instantiate: (di) => (kind: EntityKind) =>
    di
      .injectMany(onEntityRenameRegistrationInjectionToken)
      .filter(matchingRegistrationFor(kind))
      .filter(isVisible),
});

export const canRenameEntityInjectable = getInjectable({
  id: "can-rename-entity",
  injectionToken: canRenameEntityInjectionToken,
  instantiate: (di) => (entity) =>
    di.inject(getEntityRenameRegistrationsInjectable)(entity).length > 0,
});

export const onEntityRenameInjectable = getInjectable({
  id: "on-entity-rename",
  injectionToken: onEntityRenameInjectionToken,
  instantiate: (di) => async (entity, newName) => {
    const logWarning = di.inject(logWarningInjectionToken);
    const registrations = di.inject(getEntityRenameRegistrationsInjectable)(entity);
    const of = `registered for "${entity.apiVersion}/${entity.kind}"`;

    if (registrations.length > 1) {
      logWarning(
        `Many registrations of "${onEntityRenameRegistrationInjectionToken.id}" ${of}, picking one at random`,
      );
    }

    if (!registrations[0]) {
      logWarning(`No registrations "${onEntityRenameRegistrationInjectionToken.id}" ${of}`);
    }

    await registrations[0]?.onRename(entity, newName);
  },
});
