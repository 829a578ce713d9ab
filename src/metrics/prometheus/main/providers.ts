/*
 * Describes the known kinds of Prometheus installations, each with a test that recognises its
 * service, a rate window and a writer for its queries. Every description becomes an injectable per
 * cluster under one shared token, so that whoever looks for Prometheus can ask them all. Each
 * provider lists the services of the cluster, takes the first that passes its test and picks a
 * port of it.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { listServicesInjectionToken, type ServiceOfCluster } from "#metrics/services/contracts.ts";
import { type PrometheusProvider, prometheusProviderInjectionToken } from "./contracts.ts";
import { writeQueryByKubernetesNode, writeQueryByNode, writeQueryByPodInfo } from "./queries.ts";

const getProviderInjectable = ({
  isPrometheus,
  ...provider
}: Omit<PrometheusProvider, "getPrometheusService"> & {
  /**
   * Taken out before the rest is spread, so the finished provider does not carry the test.
   */
  readonly isPrometheus: (service: ServiceOfCluster) => boolean;
}) =>
  getInjectable({
    id: `prometheus-provider-${provider.kind}`,
    injectionToken: prometheusProviderInjectionToken,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    instantiate: (di, clusterId: string) => {
      const listServices = di.inject(listServicesInjectionToken, clusterId);

      return {
        ...provider,
        getPrometheusService: async () =>
          result.andThen((services: readonly ServiceOfCluster[]) => {
            // Without a matching service the ports are empty as well, and both cases end in the
            // same error below.
            const service = services.find(isPrometheus);
            const ports = service?.spec?.ports ?? [];
            // The first port with a usual name wins, in the order of the service and not of
            // webPorts. Ports "grpc" 10901 and "web" 9090 give 9090; if no name fits, the first
            // port is taken.
            const port = ports.find(({ name }) => name && webPorts.includes(name)) ?? ports[0];

            return service && port
              ? result.ok({
                  namespace: service.metadata.namespace,
                  service: service.metadata.name,
                  port: port.port,
                  // Nobody else can put one into a namespace of our own.
                  since: provider.isConfigurable ? (service.metadata.creationTimestamp ?? "") : "",
                })
              : result.error(new Error(`${provider.name}: no service found`));
          })(await listServices()),
      };
    },
  });

/**
 * Read only once a service is looked for, so it may stand below the function that uses it.
 */
const webPorts = ["http", "web", "http-web", "https"];

/**
 * All given labels must be there with exactly these values; further labels do not matter. A
 * service without labels fails.
 */
const hasLabels =
  (labels: Readonly<Record<string, string>>) =>
  ({ metadata }: ServiceOfCluster) =>
    Object.entries(labels).every(([name, value]) => metadata.labels?.[name] === value);

const isOfCurrentChart = hasLabels({
  "app.kubernetes.io/name": "prometheus",
  "app.kubernetes.io/component": "server",
});
const isOfOlderChart = hasLabels({ app: "prometheus", component: "server" });

/** The installations of Prometheus that are looked for. Of several in the same namespace, the first one serves. */
export const prometheusProviders = getInjectableBunch(
  [
    // What comes with the application
    {
      kind: "ostrel",
      name: "Ostrel Metrics",
      isConfigurable: false,
      writeQuery: writeQueryByKubernetesNode,
      rateWindow: 60,
      // Recognised by its fixed place and not by labels, so both names have to stay in step with
      // what is installed.
      isPrometheus: ({ metadata: { namespace, name } }: ServiceOfCluster) =>
        namespace === "ostrel-metrics" && name === "prometheus",
    },
    {
      kind: "operator",
      name: "Prometheus Operator",
      isConfigurable: true,
      writeQuery: writeQueryByPodInfo,
      rateWindow: 120,
      isPrometheus: hasLabels({ "operated-prometheus": "true" }),
    },
    {
      kind: "helm",
      name: "Helm",
      isConfigurable: true,
      writeQuery: writeQueryByNode,
      rateWindow: 300,
      isPrometheus: (service: ServiceOfCluster) =>
        isOfCurrentChart(service) || isOfOlderChart(service),
    },
    // Whatever else is called so
    {
      kind: "custom",
      name: "Custom",
      isConfigurable: true,
      writeQuery: writeQueryByNode,
      rateWindow: 300,
      // The pattern covers the whole name: "prometheus", "prometheus-server" and "prometheus-k8s"
      // pass, "my-prometheus" and "prometheus-operated" do not.
      isPrometheus: ({ metadata: { name } }: ServiceOfCluster) =>
        /^prometheus(-server|-k8s)?$/.test(name),
    },
  ].map(getProviderInjectable),
);
