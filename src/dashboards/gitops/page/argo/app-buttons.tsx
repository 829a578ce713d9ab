/*
 * Renders two buttons that open the same selection dialog, once for syncing and once for
 * refreshing. Each click goes through `open`, which makes a fresh observable for the dialog's
 * checkbox and hands it to the row below the list. When the user confirms, the chosen applications
 * and the checkbox value go to the injected action for this cluster. The dialog's own events and
 * the confirmation are told to telemetry under names derived from the verb.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { toCounted } from "#core/utilities/texts/counted.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import type { Application } from "#kube/kinds/argo/argo-cd.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { AutoRenewIcon, RefreshIcon } from "#ui/components/icons/named-icons.tsx";
import { LabelledCheckbox } from "#ui/components/inputs/labelled-checkbox.tsx";
import { Div } from "#ui/elements/elements.ts";
import { refreshApplicationsInjectable, syncApplicationsInjectable } from "./app-actions.tsx";
import { openArgoAppSelectionInjectable } from "./app-selection.tsx";
import { argoTelemetryName } from "./telemetry.ts";

type OptionProps = { readonly label: string; readonly state: IObservableValue<boolean> };

/**
 * Has to be an observer: the dialog keeps getting the same `state` box, so only the tracked
 * `state.get()` makes the checkbox render anew after a click.
 */
const Option = observer(({ label, state }: OptionProps) => (
  <LabelledCheckbox
    label={label}
    checked={state.get()}
    $onClick={() => runInAction(() => state.set(!state.get()))}
  />
));

/** Sync and refresh several applications at once. */
export const ApplicationButtons = ({
  clusterId,
  apps,
}: {
  readonly clusterId: string;
  readonly apps: readonly Application[];
}) => {
  const openSelection = useInject(openArgoAppSelectionInjectable);
  const sync = useInject(syncApplicationsInjectable, clusterId);
  const refresh = useInject(refreshApplicationsInjectable, clusterId);
  const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId);
  const tellTelemetry = useInject(tellTelemetryInjectionToken);

  // The verb decides the texts and the telemetry names: "Sync" gives the title "Sync
  // applications", the action "sync-apps" and, with the event "closed", "sync-apps-closed".
  const open = (
    verb: "Sync" | "Refresh",
    optionLabel: string,
    act: (chosen: readonly Application[], option: boolean) => Promise<void>,
  ) => {
    const action = `${verb.toLowerCase()}-apps`;
    // Made per call, so the option is off again whenever the dialog is opened.
    const state = observable.box(false);
    const tell = (name: string, params: Readonly<Record<string, unknown>> = {}) =>
      tellTelemetry({ name: argoTelemetryName, action: name, userInteraction: true, params });

    // The cluster's name and the applications are read once, at the click. The dialog keeps the
    // order it is given, hence the sorting here, on a copy because `apps` is read-only.
    void openSelection({
      title: `${verb} applications`,
      place: { clusterId, cluster: clusterName.get() },
      apps: apps.toSorted((one, other) => one.getName().localeCompare(other.getName())),
      confirmLabel: (count) => `${verb} ${toCounted(count, "application")}`,
      // Reads the checkbox only now, so the action gets its value at the time of confirming and
      // not the initial `false`.
      onConfirm: (chosen) => {
        tell(action, { selectedCount: chosen.length });

        return act(chosen, state.get());
      },
      emitEvent: (event, params) => tell(`${action}-${event}`, params),
      OptionRow: Option as ComponentType<object>,
      optionRowProps: { label: optionLabel, state },
    });
  };

  return (
    <Div $flex={{ gap: "xs" }}>
      <PlainButton
        Icon={AutoRenewIcon}
        $height="3xl"
        $onClick={() => open("Sync", "Delete what its repository no longer has (prune)", sync)}
      >
        Sync…
      </PlainButton>
      <PlainButton
        Icon={RefreshIcon}
        $height="3xl"
        $onClick={() => open("Refresh", "Render the manifests anew (hard refresh)", refresh)}
      >
        Refresh…
      </PlainButton>
    </Div>
  );
};
