import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { type EntityKind, matchingRegistrationFor } from "#kube/entities/contracts.ts";
import {
  canCreateEntityInjectionToken,
  entityAddTooltipInjectionToken,
  entityNameInputDisabledInjectionToken,
  onEntityCreateInjectionToken,
  onEntityCreateRegistrationInjectionToken,
} from "../contracts.ts";

export const getEntityCreateRegistrationsInjectable = getInjectable({
  id: "get-entity-create-registrations",
  instantiate: (di) => (kind: EntityKind) =>
    di
      .injectMany(onEntityCreateRegistrationInjectionToken)
      .filter(matchingRegistrationFor(kind))
      .filter(isVisible),
});

export const canCreateEntityInjectable = getInjectable({
  id: "can-create-entity",
  injectionToken: canCreateEntityInjectionToken,
  instantiate: (di) => (parent) =>
    di.inject(getEntityCreateRegistrationsInjectable)(parent).length > 0,
});

export const entityNameInputDisabledInjectable = getInjectable({
  id: "entity-name-input-disabled",
  injectionToken: entityNameInputDisabledInjectionToken,
  instantiate: (di) => (parent) =>
    di
      .inject(getEntityCreateRegistrationsInjectable)(parent)
      .some(({ disabledNameInput }) => disabledNameInput),
});

export const entityAddTooltipInjectable = getInjectable({
  id: "entity-add-tooltip",
  injectionToken: entityAddTooltipInjectionToken,
  instantiate: (di) => (parent) =>
    di
      .inject(getEntityCreateRegistrationsInjectable)(parent)
      .find(({ tooltip }) => tooltip)?.tooltip ?? "Add new...",
});

export const onEntityCreateInjectable = getInjectable({
  id: "on-entity-create",
  injectionToken: onEntityCreateInjectionToken,
  instantiate: (di) => async (parent, kind, value) => {
    const logWarning = di.inject(logWarningInjectionToken);
    const registrations = di.inject(getEntityCreateRegistrationsInjectable)(kind);
    const of = `"${onEntityCreateRegistrationInjectionToken.id}" registered for "${kind.apiVersion}/${kind.kind}"`;

    if (registrations.length > 1) {
      logWarning(`More than one ${of}, picking at random`);
    }

    if (!registrations[0]) {
      logWarning(`No ${of}`);
    }

    await registrations[0]?.onCreate(parent, value);
  },
});
