/*
 * Shows the cluster's settings for the bundled metrics programs, and installs, upgrades or removes
 * them. The outer component reads the status and the connection and shows the form only when it
 * has both. The form starts from that status, collects the switches in state of its own, and hands
 * them to an operation when saved. It then invalidates the status, and a status that differs
 * brings up a fresh form.
 */
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import {
  clusterSettingSectionInjectionToken,
  clusterSettingsBlockInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterPrometheusPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { defaultStackValues } from "./manifests.ts";
import { installOstrelMetricsInjectable, uninstallOstrelMetricsInjectable } from "./operations.ts";
import { ostrelMetricsStatusInjectable, type StackStatus } from "./status.ts";

/**
 * The flag is the key in the form's state, while the id serves as React key and as name of the
 * switch. Being constant, the list also gives the type below its exact keys, so a new entry must
 * be added to the form's first state and to the saved values as well.
 */
const components = [
  {
    id: "prometheus",
    flag: "prometheus",
    title: "Prometheus",
    label: "Enable bundled Prometheus metrics stack",
    hint: "Enable timeseries data visualization (Prometheus stack) for your cluster.",
  },
  {
    id: "kube-state-metrics",
    flag: "kubeStateMetrics",
    title: "Kube State Metrics",
    label: "Enable bundled kube-state-metrics stack",
    hint: "Enable Kubernetes API object metrics for your cluster. Enable this only if you don't have existing kube-state-metrics stack installed.",
  },
  {
    id: "node-exporter",
    flag: "nodeExporter",
    title: "Node Exporter",
    label: "Enable bundled node-exporter stack",
    hint: "Enable node level metrics for your cluster. Enable this only if you don't have existing node-exporter stack installed.",
  },
] as const;

type Flags = Readonly<Record<(typeof components)[number]["flag"], boolean>>;

/**
 * An upgrade takes precedence over the rest. With nothing switched on, the label is "Uninstall"
 * only after a change: before one there's nothing to remove, and it stays "Apply".
 */
const getButtonLabel = (state: {
  readonly isSaving: boolean;
  readonly canUpgrade: boolean;
  readonly isChanged: boolean;
  readonly isNone: boolean;
}) => {
  const { isSaving, canUpgrade, isChanged, isNone } = state;

  if (isSaving) {
    return canUpgrade ? "Upgrading ..." : isNone ? "Uninstalling ..." : "Applying ...";
  }

  return canUpgrade ? "Upgrade" : isChanged && isNone ? "Uninstall" : "Apply";
};

type OfCluster = { readonly clusterId: string };

/**
 * The status only gives the switches their first positions. React ignores a later one in useState,
 * so the parent has to mount the form anew for it.
 */
const Form = observer(({ clusterId, status }: OfCluster & { readonly status: StackStatus }) => {
  const install = useInject(installOstrelMetricsInjectable, clusterId);
  const uninstall = useInject(uninstallOstrelMetricsInjectable, clusterId);
  const { invalidate } = useInject(ostrelMetricsStatusInjectable, clusterId);
  const preference = useInject(clusterPrometheusPreferencesInjectionToken, clusterId).get();

  const [flags, setFlags] = useState<Flags>({
    prometheus: status.usingPrometheus,
    kubeStateMetrics: status.usingKubeStateMetrics,
    nodeExporter: status.usingNodeExporter,
  });
  const [isChanged, setIsChanged] = useState(false);
  const [isSaving, setIsSaving] = useState(false);

  const { canUpgrade } = status;
  // With a provider of another kind chosen, the switches are locked and a notice says why.
  const isOwnOrNone = !preference || preference.kind === "ostrel";
  const isNone = !Object.values(flags).includes(true);

  // Begins from the defaults, not from what is installed, and replaces just the three switches.
  // Whether there's a lasting volume is left to the install operation.
  const save = async () => {
    const values = {
      ...defaultStackValues,
      prometheus: { enabled: flags.prometheus },
      kubeStateMetrics: { enabled: flags.kubeStateMetrics },
      nodeExporter: { enabled: flags.nodeExporter },
    };

    setIsSaving(true);

    // The operations tell the user of a refusal by the cluster themselves and return normally, so
    // this serves for errors that are thrown: the form must not stay locked by them.
    try {
      await (isNone ? uninstall : install)(values);
    } finally {
      setIsSaving(false);
      setIsChanged(false);
      // Only after the operation, or the status could be read before the cluster has changed.
      invalidate();
    }
  };

  return (
    <>
      {!isOwnOrNone && <Notice>Other metrics provider is currently active.</Notice>}
      {components.map(({ id, flag, title, label, hint }) => (
        <Setting key={id} title={title} hint={hint}>
          <Switch
            name={id}
            size="small"
            checked={flags[flag]}
            $enabled={!isSaving && !canUpgrade && isOwnOrNone}
            onChange={(checked) => {
              setFlags({ ...flags, [flag]: checked });
              // Not a comparison with the status: a switch turned on and off again still counts as
              // a change.
              setIsChanged(true);
            }}
          >
            {label}
          </Switch>
        </Setting>
      ))}
      <Div $flex={{ verticalAlign: "center", gap: "s" }}>
        <Button
          primary
          waiting={isSaving}
          $disabled={isSaving || !(isChanged || canUpgrade)}
          $onClick={save}
          label={getButtonLabel({ isSaving, canUpgrade, isChanged, isNone })}
        />
        {canUpgrade && (
          <Span $font={{ size: "xs" }}>An update is available for enabled metrics components.</Span>
        )}
      </Div>
    </>
  );
});

/**
 * The hooks must all run before the first return, as React needs them in the same order each time.
 */
const OstrelMetrics = observer(({ clusterId }: OfCluster) => {
  const { value, invalidate } = useInject(ostrelMetricsStatusInjectable, clusterId);
  const status = value.get();
  const isConnected =
    useInject(clusterConnectionStatusInjectionToken, clusterId).get() === "access-granted";

  // Others may have installed or removed something since it was last shown.
  useEffect(invalidate, [invalidate]);

  if (!isConnected) {
    return <Notice>Ostrel Metrics settings requires established connection to the cluster.</Notice>;
  }

  // The key is the status as text. One with the same content keeps the form and its unsaved
  // switches, while a change, say usingNodeExporter from false to true, mounts a new form with the
  // new positions.
  return status ? (
    <Form key={JSON.stringify(status)} clusterId={clusterId} status={status} />
  ) : (
    <Notice>Discovering current Metrics providers and their status...</Notice>
  );
});

export const ostrelMetricsSettingsSectionInjectable = getInjectable({
  id: "ostrel-metrics-settings-section",
  injectionToken: clusterSettingSectionInjectionToken,
  instantiate: () => ({ id: "ostrel-metrics", label: "Ostrel Metrics", orderNumber: 45 }),
});

/**
 * Appears in the section above, whose id its parentId has to match.
 */
export const ostrelMetricsSettingBlockInjectable = getInjectable({
  id: "ostrel-metrics-setting-block",
  injectionToken: clusterSettingsBlockInjectionToken,
  instantiate: () => ({
    id: "metrics",
    parentId: "ostrel-metrics",
    orderNumber: 0,
    Component: OstrelMetrics,
  }),
});
