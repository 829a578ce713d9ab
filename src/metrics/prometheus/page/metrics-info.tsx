/*
 * Renders the line that names Prometheus as the source of the metrics and, once its details are
 * known, links to its namespace and service. The outer component reads the details and parses
 * their path; the inner one is mounted only when there is a path, adds the path prefix and opens
 * the details panels.
 */
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { prometheusDetailsInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { metricsSourceInfoInjectionToken } from "#metrics/sources/contracts.ts";
import {
  showKubeDetailsPanelForRefWithAutoDetectionInjectionToken,
  showKubeDetailsPanelWithAutoDetectionInjectionToken,
} from "#resources/details/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";
import { metricsSourceId, pathPrefixPrometheusSettingInjectionToken } from "../contracts.ts";

type Service = { readonly namespace: string; readonly serviceName: string; readonly port: number };

/** Reads "monitoring/services/https:prometheus:9090". */
const readPath = (prometheusPath: string): Service => {
  // The second segment, "services", is skipped. The defaults keep a missing segment from being
  // undefined, which would break the calls on the next line.
  const [namespace = "", , service = ""] = prometheusPath.split("/");
  // The scheme goes first, or "https" would be taken for the name: "https:prometheus:9090" becomes
  // "prometheus:9090", and so "prometheus" and "9090".
  const [serviceName = "", port] = service.replace(/^https:/, "").split(":");

  return { namespace, serviceName, port: Number(port) };
};

/**
 * The props are spread last, so a colour given by the caller wins.
 */
const Link = (props: ComponentProps<typeof Button>) => <Button $color="link" {...props} />;

const PrometheusDetails = observer(
  ({ clusterId, details }: { readonly clusterId: string; readonly details: Service }) => {
    const { namespace, serviceName, port } = details;
    // An empty prefix renders nothing below, not even the parentheses.
    const pathPrefix = useInject(pathPrefixPrometheusSettingInjectionToken, clusterId).get();
    const show = useInjectDeferAwait(
      showKubeDetailsPanelWithAutoDetectionInjectionToken,
      clusterId,
    );
    const showReference = useInjectDeferAwait(
      showKubeDetailsPanelForRefWithAutoDetectionInjectionToken,
      clusterId,
    );

    return (
      <>
        {": "}
        <Link $onClick={() => show(`/api/v1/namespaces/${namespace}`)}>{namespace}</Link>
        {" / "}
        <Link
          $onClick={() =>
            showReference({ apiVersion: "v1", kind: "Service", name: serviceName, namespace })
          }
        >
          {serviceName}:{port}
        </Link>
        {pathPrefix && ` (${pathPrefix})`}
      </>
    );
  },
);

const PrometheusMetricsInfo = observer(({ clusterId }: { readonly clusterId: string }) => {
  const details = useInject(prometheusDetailsInjectionToken, clusterId).get();
  // Pending and failed details both end up as undefined here, which leaves the plain sentence
  // without links.
  const path = details?.isOk ? details.value.prometheusPath : undefined;

  return (
    <Div $font={{ size: "xs" }}>
      Displaying metrics from Prometheus
      {path && <PrometheusDetails clusterId={clusterId} details={readPath(path)} />}
    </Div>
  );
});

export const prometheusMetricsInfo = getInjectable({
  id: "prometheus-service-details",
  injectionToken: metricsSourceInfoInjectionToken.for(metricsSourceId),
  instantiate: () => PrometheusMetricsInfo,
});
