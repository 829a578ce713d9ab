/*
 * Holds the user's choice of Prometheus for one cluster as computed values and setters that the
 * settings block binds to. The choice is stored in two places: a preference with kind and
 * settings, and a kind persisted by itself. Reading goes through kind, which joins them, and the
 * setters write within actions. The path is text for the user and a namespace, service and port in
 * the preference, converted here in both directions.
 */
import { computed, runInAction } from "mobx";
import {
  prometheusDetailsInjectionToken,
  prometheusMetricsProvidersInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  clusterPrometheusKindInjectionToken,
  clusterPrometheusPreferencesInjectionToken,
  type PrometheusSettings,
} from "#kube/clusters/preferences/contracts.ts";

/**
 * Anchored at both ends, so the whole text has to fit. Slashes, colons and spaces are barred from
 * the names, which leaves one way to split it.
 */
const path = /^(?<namespace>[^/:\s]+)\/(?<service>[^/:\s]+):(?<port>\d{1,5})$/;

const toPath = ({ namespace, service, port }: PrometheusSettings) =>
  `${namespace}/${service}:${port}`;

/** Reads "monitoring/prometheus:9090". */
export const readPrometheusPath = (text: string): PrometheusSettings | undefined => {
  const { namespace = "", service = "", port } = path.exec(text)?.groups ?? {};

  // The port is missing only when the text did not match. "monitoring/prometheus:9090" gives the
  // port 9090 as a number, while "prometheus:9090" has no namespace and gives undefined.
  return port === undefined ? undefined : { namespace, service, port: Number(port) };
};

/** The value of the option that stands for no kind. */
const autoDetected = "";

/** Which Prometheus the metrics of a cluster come from, as the user chooses it. */
export const prometheusChoiceInjectable = getInjectable({
  id: "prometheus-choice",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const preference = di.inject(clusterPrometheusPreferencesInjectionToken, clusterId);
    // Both lists may be empty. Without providers, only the automatic option is offered and the
    // path cannot be edited.
    const [providers] = di.injectMany(prometheusMetricsProvidersInjectionToken, clusterId);
    const [details] = di.injectMany(prometheusDetailsInjectionToken, clusterId);
    // It outlives a preference without settings.
    const persistedKind = await di.inject(clusterPrometheusKindInjectionToken, clusterId).promise();

    // The preference goes first. Where it has no kind, the persisted one counts, and automatic
    // detection comes last.
    const kind = computed(() => preference.get()?.kind || persistedKind.get() || autoDetected);

    return {
      kind,

      options: computed(() => [
        { value: autoDetected, label: "Auto Detect Prometheus" },
        ...(providers?.get() ?? []).map((provider) => ({
          value: provider.kind,
          label: provider.name,
        })),
      ]),

      setKind: (newKind: string) =>
        runInAction(() => {
          // Both are written in one action, so observers do not see one without the other. A new
          // kind keeps the settings, so the path survives a change from one provider to another.
          // Automatic detection drops the preference with its settings.
          persistedKind.set(newKind);
          preference.set(
            newKind === autoDetected
              ? undefined
              : { kind: newKind, settings: preference.get()?.settings },
          );
        }),

      canEditPath: computed(
        () =>
          providers?.get().find((provider) => provider.kind === kind.get())?.isConfigurable ??
          false,
      ),

      path: computed(() => {
        const settings = preference.get()?.settings;

        return settings && toPath(settings);
      }),

      // Stores the effective kind along with the path. Undefined clears the settings, and so does
      // a text that cannot be read, which is why the field checks it first.
      setPath: (text: string | undefined) =>
        runInAction(() =>
          preference.set({
            kind: kind.get(),
            settings: text === undefined ? undefined : readPrometheusPath(text),
          }),
        ),

      /** Where one was found, if one was. */
      found: computed(() => {
        // An answer that is absent or failed counts as nothing found.
        const answer = details?.get();

        return answer?.isOk ? answer.value.prometheusPath : undefined;
      }),
    };
  },
});
