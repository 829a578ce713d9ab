/*
 * Decides from registrations whether an entity can be added under a parent, what the name input
 * and tooltip are like, and what happens on submit. The answers all start from
 * getEntityCreateRegistrationsInjectable, which keeps the registrations that match and are
 * visible. It injects and filters again on each call, so a change in visibility counts from the
 * next call on.
 */
import { make, provide } from "#core/container/injectable.ts";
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

export const getEntityCreateRegistrationsInjectable = make(
  "get-entity-create-registrations",
  (di) => (kind: EntityKind) =>
    di
      .injectMany(onEntityCreateRegistrationInjectionToken)
      .filter(matchingRegistrationFor(kind))
      .filter(isVisible),
);

export const canCreateEntityInjectable = provide(
  canCreateEntityInjectionToken,
  (di) => (parent) => di.inject(getEntityCreateRegistrationsInjectable)(parent).length > 0,
);

export const entityNameInputDisabledInjectable = provide(
  entityNameInputDisabledInjectionToken,
  (di) => (parent) =>
    di
      .inject(getEntityCreateRegistrationsInjectable)(parent)
      .some(({ disabledNameInput }) => disabledNameInput),
);

/**
 * An empty tooltip is skipped like an absent one, so the default appears when no visible
 * registration has a text of its own.
 */
export const entityAddTooltipInjectable = provide(
  entityAddTooltipInjectionToken,
  (di) => (parent) =>
    di
      .inject(getEntityCreateRegistrationsInjectable)(parent)
      .find(({ tooltip }) => tooltip)?.tooltip ?? "Add new...",
);

export const onEntityCreateInjectable = provide(
  onEntityCreateInjectionToken,
  (di) => async (parent, kind, value) => {
    const logWarning = di.inject(logWarningInjectionToken);
    const registrations = di.inject(getEntityCreateRegistrationsInjectable)(kind);
    const of = `"${onEntityCreateRegistrationInjectionToken.id}" registered for "${kind.apiVersion}/${kind.kind}"`;

    if (registrations.length > 1) {
      logWarning(`More than one ${of}, picking at random`);
    }

    if (!registrations[0]) {
      logWarning(`No ${of}`);
    }

    // The first in the list handles the creation. With an empty list the promise still resolves
    // after the warning, and a rejection of onCreate reaches the caller.
    await registrations[0]?.onCreate(parent, value);
  },
);
