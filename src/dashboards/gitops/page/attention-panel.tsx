/*
 * Draws the "Needs attention" panel around a list that the caller supplies as a bunch of model,
 * list and height. The model says what is visible, whether there is anything at all and which
 * kinds are missing; from that the panel chooses between table, spinner and the text that all is
 * well. Heights that the user drags go through the persisted value of the bunch, and the end of a
 * drag and a reset are told to telemetry.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import type { AttentionBunch } from "./attention.ts";
import {
  DashboardTable,
  DashboardTableResizeHandle,
  useDashboardTableHeight,
} from "./dashboard-table.tsx";
import type { PanelRow } from "./panel-list.ts";
import { MissingKinds, Panel, PanelTitle } from "./panels.tsx";

type Props<Row extends PanelRow> = ClusterTab & {
  readonly attention: AttentionBunch<Row>;
  /** Says that all is well. */
  readonly emptyText: string;
  readonly telemetryName: string;
  /** Beside the title. */
  readonly children?: ReactNode;
};

const mostRows = 5;

/** The list of what holds something up, and why. */
export const AttentionPanel = observer(
  <Row extends PanelRow>({ attention, emptyText, telemetryName, children, ...tab }: Props<Row>) => {
    const model = useInject(attention.model, tab);
    const tellTelemetry = useInject(tellTelemetryInjectionToken);
    // Returns a callback rather than telling at once, so the result can be handed over as an event
    // handler.
    const tell = (action: string) => () =>
      tellTelemetry({ name: telemetryName, action, userInteraction: true });
    const resize = useDashboardTableHeight(attention.height.persistable, tab.clusterId, {
      onResizeEnd: tell("needs-attention-resize"),
      onReset: tell("needs-attention-reset-height"),
    });
    const missing = model.missing.get();
    // Covers rows hidden by the filter too, so hiding all of them leaves an empty table and not
    // the claim that all is well.
    const isEmpty = model.isEmpty.get();
    // The table and its handle each work out their size from these props, so both have to get the
    // same ones to agree on the height.
    const table = { tableId: attention.list.kind, scope: tab, maxRows: mostRows, resize };

    // While nothing is found, the spinner stays until loading is done. The text that all is well
    // also requires that no kind is missing, since trouble in a missing kind would go unseen. The
    // count in the title is that of the rows left by the filter.
    return (
      <Div $relative $flex={{ direction: "vertical" }}>
        <Panel>
          <Div $flex={{ gap: "m", verticalAlign: "center", wrap: true }}>
            <PanelTitle count={model.visibleItems.get().length}>Needs attention</PanelTitle>
            {children}
          </Div>
          {!isEmpty && <DashboardTable {...table} onRowClick={model.openItem} />}
          {isEmpty && !model.areLoaded.get() && <Spinner $size="m" />}
          {isEmpty && model.areLoaded.get() && missing.length === 0 && <P>{emptyText}</P>}
          <MissingKinds missing={missing} />
        </Panel>
        {!isEmpty && <DashboardTableResizeHandle {...table} gap="xl" />}
      </Div>
    );
  },
) as <Row extends PanelRow>(props: Props<Row>) => ReactNode;
