/*
 * Runs the work that a node needs before its children can show, and tracks which entities are busy
 * with it. The work comes from the legacy kind of the entity or, if it has none, from the openings
 * injected for the declared kind of its place. The variant for users calls the plain one, and logs
 * and shows a failure rather than passing it on.
 */
import { observable, runInAction } from "mobx";
import { navigatorItemOpeningInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { getReasonOfFailedConnectionInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { isKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { navigatorKindsInjectable } from "./kinds.ts";
import { getPlaceInjectable } from "./places.ts";

/** Does what it takes for the children of a node to show, such as connecting a cluster. */
export const openEntityInjectable = make("open-entity-in-navigator", (di) => {
  const { find, legacyKindOf } = di.inject(navigatorKindsInjectable);
  const getPlace = di.inject(getPlaceInjectable);
  const beingOpened = observable.set<string>([], { deep: false });

  // For a legacy kind this decides whether its open is called at all. Other entities give false
  // here, yet the openings injected for them run all the same.
  const needsOpening = (entity: Entity): boolean =>
    legacyKindOf(entity)?.needsOpening?.(entity) ?? false;

  const open = async (entity: Entity) => {
    const { kind, ids } = getPlace(entity);
    const legacyKind = legacyKindOf(entity);

    if (legacyKind) {
      await (needsOpening(entity) && legacyKind.open?.(...ids));

      return;
    }

    const declaration = find(kind);
    const openings = declaration
      ? di.injectMany(
          navigatorItemOpeningInjectionToken.for(declaration.kind).for(declaration.scopeIds),
        )
      : [];

    // The openings run side by side. The first to fail rejects the whole, while the others go on.
    await Promise.all(openings.map((opening) => opening(...ids)));
  };

  return {
    needsOpening,
    isBeingOpened: (uid: string): boolean => beingOpened.has(uid),
    open: async (entity: Entity): Promise<void> => {
      const { uid } = entity.metadata;
      runInAction(() => beingOpened.add(uid));

      try {
        await open(entity);
      } finally {
        // Stands in finally so that a failed opening does not leave the entity marked as busy.
        // After an await the code is outside of the first action, hence a second one.
        runInAction(() => beingOpened.delete(uid));
      }
    },
  };
});

/** The same for a user who waits for nothing, and is told when it fails. */
export const openEntityForUserInjectable = make("open-entity-for-user", (di) => {
  const { open } = di.inject(openEntityInjectable);
  const logError = di.inject(logErrorInjectionToken);

  return async (entity: Entity): Promise<void> => {
    const { id, name, uid } = entity.metadata;

    try {
      await open(entity);
    } catch (error) {
      // The user has ended it himself, by disconnecting.
      if (isAbortError(error)) {
        return;
      }

      const message = formatUnknownError(error);
      logError(`[NAVIGATOR]: "${name}" could not be opened: ${message}`);
      // The plain message is logged before this wait, so the log does not depend on finding a
      // better reason, which is looked for in the case of a cluster alone.
      const reason = isKubernetesClusterContext(entity)
        ? await di.inject(getReasonOfFailedConnectionInjectionToken)(id, error)
        : message;

      for (const showError of di.injectMany(showErrorNotificationInjectionToken)) {
        showError(`Could not open "${name}": ${reason}`, { id: `open-${uid}` });
      }
    }
  };
});
