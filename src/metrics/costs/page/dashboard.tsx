/*
 * Lays out the costs of a cluster for a source that has already been found: the main figures, a
 * toolbar, the rates if wanted, and below them an error, a notice that there is nothing yet, or
 * the chart and the table. The figures come in from outside. The toolbar writes the window and the
 * sharing of idle capacity to persisted values of the cluster, and the figures on display can lag
 * behind that choice until new ones arrive.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ReactNode, useState } from "react";
import { showClusterSettingsTabInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { useCopyInjectionToken } from "#ui/components/copying/contracts.ts";
import { SettingsIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  Toolbar,
  ToolbarItems,
  ToolbarResizableSeparator,
} from "#ui/components/toolbar/toolbar.tsx";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  type CostAllocation,
  costWindows,
  idleNamespaceName,
  trendStepForWindow,
} from "../contracts.ts";
import { toCostBriefing } from "../cost-briefing.ts";
import type { CostSource } from "../detect-cost-source.ts";
import { estimatedCostProviderId } from "../estimated-provider.ts";
import { formatEfficiency, formatMoney, windowDescriptions } from "../formats.ts";
import { CostChart } from "./cost-chart.tsx";
import {
  type CostFigures,
  costFiguresInjectable,
  costWindowBunch,
  idleIsSharedBunch,
} from "./figures.ts";
import { ratesLedgerInjectable } from "./ledger.ts";
import { namespaceCostsBunch } from "./namespace-table.ts";
import { CostRatesPanel } from "./rates-panel.tsx";

const windowOptions = costWindows.map((value) => ({
  value,
  label: `Last ${windowDescriptions[value]}`,
}));

const Figure = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <Div $flexChild="fixed">
    <Div $font={{ size: "l", bold: "600" }} $color="textHighlight">
      {children}
    </Div>
    <Div $font={{ size: "xs" }} $color="textMuted">
      {label}
    </Div>
  </Div>
);

const FiguresBar = ({
  allocation,
  backend: { provider },
  clusterId,
}: {
  readonly allocation: CostAllocation;
  readonly backend: CostSource;
  readonly clusterId: string;
}) => {
  // This `window` is the one the figures were made for, which may differ from the one now chosen
  // in the toolbar. The label is taken from it, so that label and amount belong together.
  const { totalCost, currency, efficiency, namespaces, window } = allocation;
  // Idle capacity comes as an entry among the namespaces. Without such an entry its figure is left
  // out, but an entry that costs 0 is still shown.
  const idle = namespaces.find(({ namespace }) => namespace === idleNamespaceName);
  const showSettings = useInjectDeferAwait(showClusterSettingsTabInjectionToken, clusterId);

  // The wording depends on the kind of figures: measured ones only name the provider, while
  // estimated ones add a qualifier and explain themselves in a tooltip.
  return (
    <Div $flex={{ gap: "3xl", verticalAlign: "center" }} $flexChild="fixed" $padding="m">
      <Figure label={`Last ${windowDescriptions[window]}`}>
        {formatMoney(totalCost, currency)}
      </Figure>
      {idle && <Figure label="Idle capacity">{formatMoney(idle.totalCost, currency)}</Figure>}
      <Figure label="CPU efficiency">{formatEfficiency(efficiency?.cpu)}</Figure>
      <Figure label="Memory efficiency">{formatEfficiency(efficiency?.ram)}</Figure>
      <Div $flexChild />
      <Div
        $font={{ size: "xs" }}
        $color="textMuted"
        {...(provider.figures.kind === "estimated" && { $tooltip: provider.figures.explanation })}
      >
        {provider.figures.kind === "measured"
          ? `Measured by ${provider.displayName}`
          : `Estimated by ${provider.displayName}, ${provider.figures.qualifier}`}
      </Div>
      <ToolbarButton
        Icon={SettingsIcon}
        $tooltip="Cost source"
        aria-label="Cost source"
        $onClick={() => showSettings({ sectionId: "metrics" })}
      />
    </Div>
  );
};

/**
 * Takes a function and hands it on uncalled, so the briefing isn't put together by rendering this
 * button.
 */
const BriefingButton = ({ getText }: { readonly getText: () => string }) => {
  const [isCopied, copy] = useInject(useCopyInjectionToken)(getText);

  return (
    <PlainButton
      $height="3xl"
      $tooltip="The figures as a text, for an AI assistant or a colleague"
      $onClick={copy}
    >
      {isCopied ? "Copied" : "Copy briefing"}
    </PlainButton>
  );
};

/** The costs of a cluster, as one source tells them. */
export const CostDashboard = observer(
  ({
    clusterId,
    tabId,
    backend,
    figures,
  }: ClusterTab & {
    /**
     * The provider that tells the costs, together with the handle it was found by.
     */
    readonly backend: CostSource;
    /** Nothing until the first have come. */
    readonly figures: Result<CostFigures, Error> | undefined;
  }) => {
    // An observable box that hides the browser's global `window` within this component. Its value
    // has to be read with `get()` and set in an action.
    const window = useInject(costWindowBunch.persistable, clusterId);
    // Also a box, not a boolean: the switch is given the box itself, while changes are written
    // with `set`.
    const idleIsShared = useInject(idleIsSharedBunch.persistable, clusterId);
    // `invalidate` is what "Try again" calls after a failure; `pending` keeps the spinner going
    // while new figures are under way.
    const { invalidate, pending } = useInject(costFiguresInjectable, clusterId);
    // Can be empty or a failure. The briefing uses its rows only on success, whereas the rates
    // panel is given the ledger in either case.
    const ledger = useInject(ratesLedgerInjectable, clusterId).get();
    // Kept in the component only, so the rates are hidden again after it has been mounted anew.
    const [showsRates, setShowsRates] = useState(false);

    // Undefined both before the first figures and after a failure, which hides the figures bar and
    // the briefing button in both cases.
    const allocation = figures?.isOk ? figures.value.allocation : undefined;
    // Rates are offered only for the estimate. The panel checks this again besides `showsRates`,
    // which stays true if the source changes while the rates are open.
    const isEstimate = backend.provider.id === estimatedCostProviderId;

    // The spinner compares windows as well as asking `pending`: with figures for "24h" on display
    // and another window chosen, it turns until figures for that window arrive. It also turns
    // before the first figures, but not after a failure, where the error and "Try again" take
    // over. An allocation without namespaces is a success too, and gets a notice in place of the
    // chart and table. The heading doesn't count idle entries, so twelve entries with one idle
    // give 11.
    return (
      <>
        {allocation && allocation.namespaces.length > 0 && (
          <FiguresBar allocation={allocation} backend={backend} clusterId={clusterId} />
        )}
        <Toolbar $flexChild="fixed" $style={{ anchorName: "--view-tools" }}>
          <ToolbarItems>
            <ToolbarSelect
              id={`cost-window-${clusterId}`}
              aria-label="Time range"
              options={windowOptions}
              value={window.get()}
              onChange={(option) => option && runInAction(() => window.set(option.value))}
            />
            <Switch
              size="small"
              checked={idleIsShared}
              onChange={(checked) => runInAction(() => idleIsShared.set(checked))}
            >
              Share idle capacity
            </Switch>
            {(pending.get() || allocation?.window !== window.get()) && figures?.isOk !== false && (
              <Spinner $size="m" />
            )}
            <ToolbarResizableSeparator />
            {isEstimate && (
              <PlainButton
                $height="3xl"
                aria-pressed={showsRates}
                $onClick={() => setShowsRates(!showsRates)}
              >
                {showsRates ? "Hide rates" : "Rates"}
              </PlainButton>
            )}
            {allocation && allocation.namespaces.length > 0 && (
              <BriefingButton
                getText={() =>
                  toCostBriefing({
                    allocation,
                    provider: backend.provider,
                    ...(isEstimate && ledger?.isOk && { nodeTypes: ledger.value.rows }),
                  }).text
                }
              />
            )}
          </ToolbarItems>
        </Toolbar>
        {showsRates && isEstimate && ledger && (
          <CostRatesPanel clusterId={clusterId} ledger={ledger} />
        )}
        {figures && !figures.isOk && (
          <InfoPanel>
            {formatUnknownError(figures.error)}
            <PlainButton $onClick={invalidate}>Try again</PlainButton>
          </InfoPanel>
        )}
        {figures?.isOk &&
          (figures.value.allocation.namespaces.length === 0 ? (
            <InfoPanel>
              {`${backend.provider.displayName} has no costs of the last ${windowDescriptions[window.get()]} yet. They come in steps of ${trendStepForWindow[window.get()]}, the first within minutes.`}
            </InfoPanel>
          ) : (
            <>
              <Div $padding="m" $flexChild="fixed">
                <CostChart trend={figures.value.trend} />
              </Div>
              <Heading $padding={{ horizontal: "m", vertical: "xs" }}>
                {`Cost by namespace (${figures.value.allocation.namespaces.filter(({ isIdle }) => !isIdle).length})`}
              </Heading>
              <ItemListLayoutV2
                tableId={namespaceCostsBunch.kind}
                param={{ clusterId, tabId }}
                resizableColumnId="namespace"
                tableProps={{ fitsRows: true }}
              />
            </>
          ))}
      </>
    );
  },
);
