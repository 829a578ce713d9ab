/*
 * Keeps track of which entity is being renamed, and passes a new name to the registration that
 * handles the entity. Starting and closing only write the shared box of
 * renamingEntityIdInjectable; neither of them renames anything, and onEntityRenameInjectable
 * doesn't touch the box, so closing is a separate call. Whether renaming is possible and who does
 * it come from the same filtered list, so the two agree as long as registrations and their
 * conditions stay the same.
 */
import { observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { type Entity, matchingRegistrationFor } from "#kube/entities/contracts.ts";
import {
  canRenameEntityInjectionToken,
  closeRenamingEntityInjectionToken,
  onEntityRenameInjectionToken,
  onEntityRenameRegistrationInjectionToken,
  renamingEntityIdInjectionToken,
  startRenamingEntityInjectionToken,
} from "../contracts.ts";

/**
 * Holds the uid of one entity at most, as starting on another replaces it. Undefined means that
 * nothing is being renamed.
 */
export const renamingEntityIdInjectable = provide(renamingEntityIdInjectionToken, () =>
  observable.box<string | undefined>(undefined),
);

export const startRenamingEntityInjectable = provide(startRenamingEntityInjectionToken, (di) => {
  const renamingEntityId = di.inject(renamingEntityIdInjectable);

  return ({ metadata }) => runInAction(() => renamingEntityId.set(metadata.uid));
});

export const closeRenamingEntityInjectable = provide(closeRenamingEntityInjectionToken, (di) => {
  const renamingEntityId = di.inject(renamingEntityIdInjectable);

  return () => runInAction(() => renamingEntityId.set(undefined));
});

/**
 * The order of the filters matters: canRename is asked only of registrations that match the entity
 * and are visible. One without canRename allows every entity that it matches.
 */
export const getEntityRenameRegistrationsInjectable = make(
  "get-entity-rename-registrations",
  (di) => (entity: Entity) =>
    di
      .injectMany(onEntityRenameRegistrationInjectionToken)
      .filter(matchingRegistrationFor(entity))
      .filter(isVisible)
      .filter(({ canRename }) => canRename?.(entity) ?? true),
);

export const canRenameEntityInjectable = provide(
  canRenameEntityInjectionToken,
  (di) => (entity) => di.inject(getEntityRenameRegistrationsInjectable)(entity).length > 0,
);

export const onEntityRenameInjectable = provide(
  onEntityRenameInjectionToken,
  (di) => async (entity, newName) => {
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

    // The list was made anew for this call, so if canRename has turned false since the renaming
    // started, there may be nothing to call. Then only the warning is logged and the promise
    // resolves. A rejection of onRename reaches the caller.
    await registrations[0]?.onRename(entity, newName);
  },
);
