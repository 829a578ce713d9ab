/*
 * Lets the user choose which metrics of a cluster are hidden. The choice is an observable set in
 * the preferences. The select, the button that hides everything and the reset all change that one
 * set, and the component renders again from it.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import {
  clusterHiddenMetricsPreferenceInjectionToken,
  clusterMetricsResourceTypes,
} from "#kube/clusters/preferences/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { MultiSelect } from "#ui/components/select/multi-select.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

/**
 * Shared by the setting and the select, so that the title is the label of this input.
 */
const inputId = "cluster-metric-resource-type-input";

/**
 * The select reports the whole new selection, not what has changed, so the set is replaced. With A
 * and B hidden, removing A reports B alone, and B is what remains. "Hide all metrics" puts in the
 * full list of types, and "Reset" empties the set, which hides nothing.
 */
const HiddenMetrics = observer(({ clusterId }: { readonly clusterId: string }) => {
  // Spreading the set into an array below reads it during the render, so the observer follows each
  // change to it.
  const hidden = useInject(clusterHiddenMetricsPreferenceInjectionToken, clusterId);

  return (
    <Setting title="Hide metrics from the UI" inputId={inputId}>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <Div $flexChild $width={{ min: "zero" }}>
          <MultiSelect
            id={inputId}
            placeholder="Select metrics to hide..."
            options={clusterMetricsResourceTypes}
            value={[...hidden]}
            togglesOptionOnNameClick
            menuShouldScrollIntoView={false}
            onChange={(selected) =>
              replaceObservableSet(
                hidden,
                selected.map(({ value }) => value),
              )
            }
          />
        </Div>
        <PlainButton $onClick={() => replaceObservableSet(hidden, clusterMetricsResourceTypes)}>
          Hide all metrics
        </PlainButton>
        <PlainButton $onClick={() => runInAction(() => hidden.clear())}>Reset</PlainButton>
      </Div>
    </Setting>
  );
});

export const hiddenMetricsBlockInjectable = getSettingsBlockInjectable({
  id: "hidden-metrics",
  parentId: "metrics",
  orderNumber: 30,
  Component: HiddenMetrics,
});
