/*
 * Registers what tables need from the container as two separate features, so that a table's state
 * can be kept without the stylesheet, icons and virtual lists that come with drawing one.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { toValidKeyPart } from "#storage/persisted-state/persistables/contracts.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { virtualListsFeature } from "#ui/components/virtual-lists/feature.ts";
import {
  getPersistedTableStateInjectionToken,
  tableViewKeyForInjectionToken,
} from "./contracts.ts";
import { tableStylesheet } from "./stylesheet.ts";

/**
 * The key is JSON of both values: "nodes" with { clusterId: "a" } gives
 * ["nodes",{"clusterId":"a"}]. The same properties in another order give another key.
 */
const tableViewKeyForInjectable = provide(
  tableViewKeyForInjectionToken,
  () => (kind, param) => JSON.stringify([kind, param]),
);

const getPersistedTableStateInjectable = getInjectable2({
  id: "get-persisted-table-state",
  injectionToken: getPersistedTableStateInjectionToken,
  consumptions: [getPersistedInjectionToken],
  instantiate: (di) => {
    const getPersisted = di.inject(getPersistedInjectionToken)();

    // The scope stands before the key path, so equal paths in two scopes stay apart. Only the
    // fixed first part does without toValidKeyPart.
    return (scope) => (keyPath, localState) =>
      getPersisted(["table-states", ...[scope, ...keyPath].map(toValidKeyPart)], localState);
  },
});

/** Whoever keeps the state of a table depends on it. */
export const tableStateFeature = getFeature({
  id: "table-state",
  register: (di) => di.register(getPersistedTableStateInjectable),
  dependencies: [persistedStateFeature],
});

export const tableFeature = getFeature({
  id: "table",
  register: (di) => di.register(tableStylesheet, tableViewKeyForInjectable),
  dependencies: [iconFeature, virtualListsFeature],
});
