/*
 * Supplies two blocks of the section "metrics": where the metrics of a cluster come from, and
 * which Prometheus is used. The options of the first are collected from contributions and its
 * choice goes straight into a preference. The second is only a view: its values and setters come
 * from prometheusChoiceInjectable, so the rules for kinds and paths are kept in prometheus.ts.
 */
import { observer } from "mobx-react";
import { metricsSourcesOfClusterInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { metricsSourceUserPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { Setting, TextSetting } from "#ui/components/layout/setting.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { prometheusChoiceInjectable, readPrometheusPath } from "./prometheus.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

type OfCluster = { readonly clusterId: string };

/**
 * The option shown as selected while the preference holds no id.
 */
const automatic = "";

/**
 * Made once for each cluster id and then reused, so the contributions are not asked again on each
 * render.
 */
export const metricsSourceOptionsInjectable = getInjectable({
  id: "metrics-source-options",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    // The contributions are asked at the same time, and their order is kept. If one of them
    // rejects, there are no options at all.
    const sources = await Promise.all(
      di.injectMany(metricsSourcesOfClusterInjectionToken, clusterId),
    );

    // Each contribution gives a list, so the lists are flattened. With lists of a and b and of c,
    // the select offers Automatic, a, b, c and None.
    return [
      { value: automatic, label: "Automatic" },
      ...sources.flat().map(({ id, label }) => ({ value: id, label })),
      { value: "none", label: "None" },
    ];
  },
});

const MetricsSource = observer(({ clusterId }: OfCluster) => {
  // The component reads the selected id during its render, and the select writes the new one back
  // through the same preference.
  const preference = useInject(metricsSourceUserPreferenceInjectionToken, clusterId);

  return (
    <Setting title="Metrics Source" inputId="cluster-metrics-source-input">
      <Select
        id="cluster-metrics-source-input"
        options={useInject(metricsSourceOptionsInjectable, clusterId)}
        value={preference.getSelectedId() ?? automatic}
        onChange={(option) => preference.setSelectedId(option?.value || undefined)}
      />
    </Setting>
  );
});

/**
 * The field for the service appears only for a kind whose provider can be configured. It checks
 * the text with readPrometheusPath, the same function that setPath parses with, so what passes
 * here can be stored there. A select that reports no option changes nothing.
 */
const Prometheus = observer(({ clusterId }: OfCluster) => {
  const choice = useInject(prometheusChoiceInjectable, clusterId);
  // Undefined until one is found, and then there is no hint.
  const found = choice.found.get();

  return (
    <>
      <Setting
        title="Prometheus"
        inputId="cluster-prometheus-input"
        hint={found && `Ostrel uses ${found}.`}
      >
        <Select
          id="cluster-prometheus-input"
          options={choice.options.get()}
          value={choice.kind.get()}
          onChange={(option) => option && choice.setKind(option.value)}
        />
      </Setting>
      {choice.canEditPath.get() && (
        <TextSetting
          title="Prometheus Service"
          placeholder="monitoring/prometheus:9090"
          hint="The namespace, the name and the port of its service. Without it, Ostrel looks for it."
          value={choice.path.get()}
          onCommit={choice.setPath}
          getProblem={(text) =>
            readPrometheusPath(text) ? undefined : "Write it like monitoring/prometheus:9090"
          }
        />
      )}
    </>
  );
});

export const metricsSourceBlockInjectable = getSettingsBlockInjectable({
  id: "metrics-source",
  parentId: "metrics",
  orderNumber: 10,
  Component: MetricsSource,
});

export const prometheusBlockInjectable = getSettingsBlockInjectable({
  id: "prometheus",
  parentId: "metrics",
  orderNumber: 20,
  Component: Prometheus,
});
