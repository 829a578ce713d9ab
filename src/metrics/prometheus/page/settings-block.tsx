/*
 * Adds a block to the metrics settings of a cluster, in which users choose HTTPS and the path for
 * requests to Prometheus. Both controls work on observable boxes that are injected by cluster ID,
 * and write to them inside MobX actions. A typed path is brought into one form before it is
 * stored, so readers of the setting get either an empty text or one with a single leading slash.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { clusterSettingsBlockInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { TextSetting } from "#ui/components/layout/setting.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  pathPrefixPrometheusSettingInjectionToken,
  useHttpsForRequestsPrometheusSettingInjectionToken,
} from "../contracts.ts";

/** "/prometheus", however it was written. */
const toPathPrefix = (text = "") => {
  // The global flag lets the pattern match at both ends: "prometheus/", "//prometheus" and
  // "/prometheus/" all become "prometheus". Slashes within the path stay.
  const path = text.replace(/^\/+|\/+$/g, "");

  // Nothing left, as from "" or "/", stays an empty text and doesn't become "/".
  return path && `/${path}`;
};

const PrometheusRequests = observer(({ clusterId }: { readonly clusterId: string }) => {
  const usesHttps = useInject(useHttpsForRequestsPrometheusSettingInjectionToken, clusterId);
  const pathPrefix = useInject(pathPrefixPrometheusSettingInjectionToken, clusterId);

  return (
    <Div $flex={{ direction: "vertical", gap: "m" }}>
      <Switch
        checked={usesHttps}
        onChange={(checked) => runInAction(() => usesHttps.set(checked))}
        size="small"
      >
        Speak HTTPS with Prometheus
      </Switch>
      <TextSetting
        title="Path of Prometheus"
        placeholder="/prometheus"
        hint="For a Prometheus whose web address has a path."
        value={pathPrefix.get()}
        onCommit={(text) => runInAction(() => pathPrefix.set(toPathPrefix(text)))}
        getProblem={(text) => (/^[\w./~-]+$/.test(text) ? undefined : "Write it like /prometheus")}
      />
    </Div>
  );
});

export const prometheusRequestsBlock = getInjectable({
  id: "cluster-settings-block-prometheus-requests",
  injectionToken: clusterSettingsBlockInjectionToken,
  instantiate: () => ({
    id: "prometheus-requests",
    parentId: "metrics",
    orderNumber: 25,
    Component: PrometheusRequests,
  }),
});
