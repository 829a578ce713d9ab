/*
 * Registers the shared state of expanded tables and its actions, and brings along the table and
 * the settled injection that connectors are built on, so that a connector's feature can depend on
 * this one.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedInjectManySettledFeature } from "#core/container/reactive/computed-inject-many-settled.ts";
import { tableFeature } from "#ui/components/table/feature.ts";
import * as expandedTables from "./expanded-tables.ts";

export const integrationConnectorCommonFeature = getFeature({
  id: "integration-connector-common",
  register: (di) => registerInjectablesFromModules(di, [expandedTables]),
  dependencies: [computedInjectManySettledFeature, tableFeature],
});
