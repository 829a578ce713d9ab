/*
 * Adds a select to the metrics part of the cluster settings, with which the user chooses where
 * costs come from. The choice is persisted per cluster.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { clusterSettingsBlockInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { Setting } from "#ui/components/layout/setting.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { costProvidersInjectable, costSourcePreferenceBunch } from "./cost-source.ts";

/**
 * Given to both the setting and the select, so that the two belong together.
 */
const inputId = "cluster-cost-source-input";

/**
 * The ids of the providers share one set of values with "auto" and "off", so a provider must not
 * use either as its id. Providers that do not measure are labelled as estimates, so the user sees
 * the difference before choosing.
 */
const CostSource = observer(({ clusterId }: { readonly clusterId: string }) => {
  const preference = useInject(costSourcePreferenceBunch.persistable, clusterId);
  const providers = useInject(costProvidersInjectable, clusterId);

  return (
    <Setting title="Cost Source" inputId={inputId}>
      <Select
        id={inputId}
        options={[
          { value: "auto", label: "Automatic" },
          ...providers.map(({ id, displayName, figures }) => ({
            value: id,
            label: figures.kind === "measured" ? displayName : `Estimated by ${displayName}`,
          })),
          { value: "off", label: "None" },
        ]}
        value={preference.get()}
        onChange={(option) => option && runInAction(() => preference.set(option.value))}
      />
    </Setting>
  );
});

export const costSourceBlock = getInjectable({
  id: "cluster-settings-block-cost-source",
  injectionToken: clusterSettingsBlockInjectionToken,
  // The cost page opens the settings at "metrics", so the parent has to stay the same for its
  // button to lead here.
  instantiate: () => ({
    id: "cost-source",
    parentId: "metrics",
    orderNumber: 40,
    Component: CostSource,
  }),
});
