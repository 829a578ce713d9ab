/*
 * Brings in what the column filters draw on, elements, the select and telemetry, without
 * registering anything itself.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";

/** Filters lists by what stands in a column. */
export const columnFilterFeature = getFeature({
  id: "column-filter-feature",
  // Empty, since the filter of each column is a bunch of its own.
  register: () => {},
  dependencies: [elementComponentFeature, selectFeature, tellingTelemetryFeature],
});
