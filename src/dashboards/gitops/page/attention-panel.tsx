import type { IComputedValue, IObservableValue } from "mobx";
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import type { Alias } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { Div, P } from "#ui/elements/elements.ts";
import {
  DashboardTable,
  DashboardTableResizeHandle,
  useDashboardTableHeight,
} from "./dashboard-table.tsx";
import type { FollowedKinds } from "./followed-kinds.ts";
import { MissingKinds, Panel, PanelTitle } from "./panels.tsx";

type AttentionModel<Row> = Pick<FollowedKinds<never>, "areLoaded" | "missing"> & {
  readonly visibleItems: IComputedValue<readonly Row[]>;
  /** Whether there is nothing, also behind the filter. */
  readonly isEmpty: IComputedValue<boolean>;
  readonly openItem: (row: Row) => unknown;
};

type Props<Row> = ClusterTab & {
  readonly model: AttentionModel<Row>;
  readonly tableId: TableKind<Row>;
  readonly heightPersistable: Alias<
    (clusterId: string) => Promise<IObservableValue<number | undefined>>
  >;
  /** Says that all is well. */
  readonly emptyText: string;
  readonly telemetryName: string;
  /** Beside the title. */
  readonly children?: ReactNode;
};

const mostRows = 5;

/** What holds something up, and why. */
export const AttentionPanel = observer(
  <Row,>({
    clusterId,
    tabId,
    model,
    tableId,
    heightPersistable,
    emptyText,
    telemetryName,
    children,
  }: Props<Row>) => {
    const tellTelemetry = useInject(tellTelemetryInjectionToken);
    const tell = (action: string) => () =>
      tellTelemetry({ name: telemetryName, action, userInteraction: true });
    const resize = useDashboardTableHeight(heightPersistable, clusterId, {
      onResizeEnd: tell("needs-attention-resize"),
      onReset: tell("needs-attention-reset-height"),
    });
    const missing = model.missing.get();
    const isEmpty = model.isEmpty.get();
    const table = { tableId, scope: { clusterId, tabId }, maxRows: mostRows, resize };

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
) as <Row>(props: Props<Row>) => ReactNode;
