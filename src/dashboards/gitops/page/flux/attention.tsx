/*
 * Lists the Flux objects that are not ready, grouped by the reason, with chips to hide single
 * reasons. The model groups the followed objects by state, keeps the reasons that occur, and
 * derives the visible rows from those not hidden. The table columns and the chips take their
 * labels from `looks`, whose key order also ranks the rows. The component only reads the model and
 * toggles reasons in it.
 */
import { computed, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { toggleIn } from "#core/utilities/collections/sets.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { FilterChip } from "#ui/components/filters/filter-chip.tsx";
import {
  AutoRenewIcon,
  ErrorOutlineIcon,
  PauseCircleIcon,
  ScheduleIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getAttentionBunch } from "../attention.ts";
import { AttentionPanel } from "../attention-panel.tsx";
import { type DashboardCells, getDashboardTableColumns } from "../dashboard-columns.tsx";
import { fluxObjectsInjectable } from "./flux-objects.ts";
import { type FluxState, getFluxState } from "./flux-state.ts";
import { fluxTelemetryName } from "./telemetry.ts";

type Reason = Exclude<FluxState, "ready">;

type Look = Pick<DashboardCells, "Icon" | "iconColor"> & { readonly label: string };

/** In the order of the rows: what users can mend comes first. */
const looks: Readonly<Record<Reason, Look>> = {
  failing: { label: "Failing", Icon: ErrorOutlineIcon, iconColor: "critical" },
  waiting: { label: "Waiting", Icon: ScheduleIcon, iconColor: "warning" },
  reconciling: { label: "Reconciling", Icon: AutoRenewIcon, iconColor: "primary" },
  suspended: { label: "Suspended", Icon: PauseCircleIcon, iconColor: "warning" },
};

/**
 * String keys keep the order in which they are written, so moving an entry in `looks` changes the
 * rows, the chips and the sorting by status alike.
 */
const allReasons = Object.keys(looks) as readonly Reason[];

const columns = getDashboardTableColumns((object: FluxObject) => {
  // The cast holds because the model lets no ready object through to the rows. A ready one would
  // find no entry in `looks`, and taking it apart on the next line would throw.
  const reason = getFluxState(object) as Reason;
  const { label, Icon, iconColor } = looks[reason];
  const ready = object.getReadyCondition();

  return {
    status: allReasons.indexOf(reason),
    Icon,
    iconColor,
    iconText: label,
    kind: object.kind,
    name: object.getName(),
    namespace: object.getNs() ?? "",
    typeText: label,
    typeColor: iconColor,
    messageText: ready?.message ?? "Flux has not said anything of it yet",
    ageTimestamp: ready?.lastTransitionTime ?? object.metadata.creationTimestamp,
  };
});

/** The objects that Flux has not brought about as they should be. */
export const fluxNeedsAttention = getAttentionBunch(
  "flux-needs-attention",
  async (di, clusterId) => {
    const { items, areLoaded, missing } = await di.inject(fluxObjectsInjectable, clusterId);
    // Keeps what is hidden rather than what is shown, so a reason that turns up for the first time
    // is visible without further ado. It lives in the model and is not persisted.
    const hidden = observable.set<Reason>();
    // The groups include "ready", which drops out in the next step because `allReasons` lacks it.
    const byState = computed(() => Map.groupBy(items.get(), getFluxState));
    const reasons = computed(() => allReasons.filter((reason) => byState.get().has(reason)));

    // With 2 failing, 1 waiting and 10 ready objects, the reasons are failing and waiting. Hiding
    // waiting leaves 2 visible rows, and `isEmpty` stays false, as it looks at the reasons before
    // the filter. Rows come out in the order of the reasons, and within one in the order of the
    // items.
    return {
      areLoaded,
      missing,
      reasons,
      isEmpty: computed(() => reasons.get().length === 0),
      visibleItems: computed(() =>
        reasons
          .get()
          .filter((reason) => !hidden.has(reason))
          .flatMap((reason) => byState.get().get(reason) ?? []),
      ),
      isActive: (reason: Reason) => !hidden.has(reason),
      // The toggle is wrapped in an action because it changes an observable set that the visible
      // rows depend on.
      toggleReason: (reason: Reason) => runInAction(() => toggleIn(hidden, reason)),
    };
  },
  [
    columns.status(),
    columns.kind(130),
    columns.name(150),
    columns.namespace(110),
    columns.type(100),
    columns.message(),
    columns.age(),
  ],
);

export const FluxNeedsAttention = observer((tab: ClusterTab) => {
  const model = useInject(fluxNeedsAttention.model, tab);
  const reasons = model.reasons.get();

  return (
    <AttentionPanel
      {...tab}
      attention={fluxNeedsAttention}
      emptyText="Everything is reconciled."
      telemetryName={fluxTelemetryName}
    >
      {reasons.length > 1 && (
        <Div $flex={{ gap: "xs", wrap: true }}>
          {reasons.map((reason) => (
            <FilterChip
              key={reason}
              active={model.isActive(reason)}
              $onClick={() => model.toggleReason(reason)}
            >
              {looks[reason].label}
            </FilterChip>
          ))}
        </Div>
      )}
    </AttentionPanel>
  );
});
