/*
 * Shows the rates behind estimated costs and lets the user replace them. Edits go into the
 * persisted map of overrides, from which the ledger is computed, and the new ledger then comes
 * back in as a prop. Rates of node types and fallback rates live in that one map under different
 * keys, so both use the same input and the same setter. For clusters with Azure nodes there is
 * also a button that fetches current prices.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ReactNode, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { toCounted } from "#core/utilities/texts/counted.ts";
import { AsyncButton } from "#ui/components/buttons/button.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { useDraft } from "#ui/components/inputs/use-draft.ts";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { formatMoney } from "../formats.ts";
import type { FallbackRateKey, RateSource } from "../node-pricer.ts";
import type { RatesLedger } from "../rates-ledger.ts";
import { refreshAzurePricesInjectable } from "./azure-prices.ts";
import { rateOverridesBunch } from "./rates.ts";

type OfCluster = { readonly clusterId: string };

const cloudNames: Readonly<Record<string, string>> = { aws: "AWS", azure: "Azure", gcp: "Google" };
/**
 * A cloud without an entry is shown by its raw id.
 */
const nameOf = (cloud: string) => cloudNames[cloud] ?? cloud;

const fallbackNames: Readonly<Record<FallbackRateKey, string>> = {
  "cpu-per-core-hour": "CPU, per core and hour",
  "ram-per-gib-hour": "Memory, per GiB and hour",
  "gpu-per-hour": "GPU, per hour",
  "spot-discount": "Discount of spot nodes, as a part of 1",
};

/**
 * Rates that are neither the user's nor a fallback come from a cloud's prices, so "aws" reads "AWS
 * list price".
 */
const describeSource = (source: RateSource) => {
  switch (source.kind) {
    case "override":
      return "your rate";
    case "default":
      return "fallback rates";
    default:
      return `${nameOf(source.cloud)} list price`;
  }
};

/** Shows a number, and hands over the one that the user puts in its place. An empty text takes his away. */
const EditableRate = ({
  name,
  detail,
  value,
  max = Number.POSITIVE_INFINITY,
  isOwn,
  onCommit,
}: {
  readonly name: ReactNode;
  readonly detail: ReactNode;
  readonly value: number;
  readonly max?: number;
  readonly isOwn: boolean;
  readonly onCommit: (value: number | undefined) => void;
}) => {
  // The shown text has at most six significant digits, and the outer Number drops the zeros that
  // toPrecision pads with: 0.096 becomes "0.0960000" and then "0.096".
  const { text, setDraft, problem, commit } = useDraft({
    value: String(Number(value.toPrecision(6))),
    // Blank has to be tested before the conversion, because Number("") is 0 and would make the
    // node free instead of removing the user's rate.
    onCommit: (draft) => onCommit(draft.trim() === "" ? undefined : Number(draft)),
    // Text that is no number becomes NaN, which fails both comparisons and so counts as a problem.
    // With a max of 1, "0.8" passes and "80" does not, which catches a discount typed as a
    // percentage.
    getProblem: (draft) =>
      draft.trim() === "" || (Number(draft) >= 0 && Number(draft) <= max)
        ? undefined
        : `Write a number from 0 ${max === 1 ? "to 1, such as 0.8 for 80 %" : "on"}`,
  });

  return (
    <Div $flex={{ verticalAlign: "center", gap: "s" }}>
      <Div $flexChild $width={{ min: "zero" }}>
        <Div $color="textHighlight">{name}</Div>
        <Div $font={{ size: "xs" }} $color="textMuted">
          {detail}
        </Div>
      </Div>
      {isOwn && (
        <Span $font={{ size: "xs" }} $color="textMuted">
          yours
        </Span>
      )}
      <Div $style={{ width: 120 }} $flexChild="fixed">
        <TextInput
          aria-label={`Rate of ${name}`}
          aria-invalid={Boolean(problem)}
          inputMode="decimal"
          value={text}
          onChange={({ currentTarget }) => setDraft(currentTarget.value)}
          onBlur={commit}
          onKeyDown={({ key }) => {
            // Enter commits while the focus stays in the field; leaving the field commits as well.
            if (key === "Enter") {
              commit();
            }
          }}
        />
        {problem && (
          <P $font={{ size: "xs" }} $color="critical" role="status">
            {problem}
          </P>
        )}
      </Div>
    </Div>
  );
};

/**
 * Fetches prices on demand and then tells how it went. The previous outcome stays visible until
 * the new one replaces it.
 */
const AzureRefresh = ({ clusterId }: OfCluster) => {
  const refresh = useInject(refreshAzurePricesInjectable, clusterId);
  const [outcome, setOutcome] = useState("");

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <AsyncButton
        plain
        onClick={async () => {
          // A refresh that succeeds as a whole can still list instance types that failed. Those
          // follow the count with their reasons, as in "3 fetched, some-type: some reason". If the
          // refresh itself fails, its error is the whole message.
          const refreshed = await refresh();
          const failed = refreshed.isOk ? refreshed.value.failed : [];
          setOutcome(
            refreshed.isOk
              ? [
                  `${refreshed.value.fetched} fetched`,
                  ...failed.map(({ instanceType, reason }) => `${instanceType}: ${reason}`),
                ].join(", ")
              : formatUnknownError(refreshed.error),
          );
        }}
        label="Fetch today's Azure prices"
      />
      {outcome}
    </Div>
  );
};

/** The rates by which costs are estimated. The user can put his own in their place. */
export const CostRatesPanel = observer(
  ({ clusterId, ledger }: OfCluster & { readonly ledger: Result<RatesLedger, string> }) => {
    // This is the live map, read next to the ledger that was computed from it. Because the panel
    // is an observer, the "yours" marks of the node types follow the map directly.
    const overrides = useInject(rateOverridesBunch.persistable, clusterId);

    // Without a ledger there are no rows to edit, so its error text takes the place of the whole
    // panel.
    if (!ledger.isOk) {
      return (
        <P $font={{ size: "xs" }} $color="textMuted">
          {ledger.error}
        </P>
      );
    }

    const { rows, fallbacks, summary, bundled, fetchedAt, hasAzureNodes } = ledger.value;

    // Undefined removes the entry, and the ledger falls back to the price it would use otherwise.
    // The test is for undefined and not for a falsy value, since 0 is a rate the user may set. The
    // change runs in an action, as MobX expects of writes to observable state.
    const setRate = (key: string) => (value: number | undefined) =>
      runInAction(() => (value === undefined ? overrides.delete(key) : overrides.set(key, value)));

    return (
      <Div $flex={{ direction: "vertical", gap: "m" }} $padding="m" $width={{ max: "content" }}>
        <Div $flex={{ gap: "xl", verticalAlign: "center" }}>
          <Total amount={summary.hourly} time="per hour" />
          <Total amount={summary.monthly} time="per month" />
          <Div $font={{ size: "xs" }} $color="textMuted">
            {[
              toCounted(summary.nodes, "node"),
              toCounted(rows.length, "type"),
              "on-demand list price",
              ...(summary.overrides > 0
                ? [`${toCounted(summary.overrides, "rate")} of yours`]
                : []),
            ].join(" · ")}
          </Div>
        </Div>
        <Heading.Subsection>Node types</Heading.Subsection>
        {rows.map((row) => (
          <EditableRate
            key={row.key}
            name={row.label}
            detail={`${row.detail} · ${toCounted(row.count, "node")} · ${describeSource(row.source)}`}
            value={row.hourly}
            isOwn={overrides.has(row.key)}
            onCommit={setRate(row.key)}
          />
        ))}
        <Heading.Subsection>
          Fallback rates, for nodes the catalogue does not know
        </Heading.Subsection>
        {fallbacks.map(({ key, value, isOverridden }) => (
          <EditableRate
            key={key}
            name={fallbackNames[key]}
            detail=""
            value={value}
            {...(key === "spot-discount" && { max: 1 })}
            isOwn={isOverridden}
            onCommit={setRate(key)}
          />
        ))}
        <Div $flex={{ direction: "vertical", gap: "xs" }} $font={{ size: "xs" }} $color="textMuted">
          {bundled.map(({ cloud, generatedAt }) => (
            <Div key={cloud}>
              Bundled {nameOf(cloud)} prices from {generatedAt}
            </Div>
          ))}
          {fetchedAt && <Div>Fetched from Azure {fetchedAt}</Div>}
          {hasAzureNodes && <AzureRefresh clusterId={clusterId} />}
        </Div>
      </Div>
    );
  },
);

/**
 * Declared after the panel that uses it. This works because the panel looks it up when it renders,
 * by which time the module has been evaluated.
 */
const Total = ({ amount, time }: { readonly amount: number; readonly time: string }) => (
  <Div>
    <Div $font={{ size: "l", bold: "600" }} $color="textHighlight">
      {formatMoney(amount)}
    </Div>
    <Div $font={{ size: "xs" }} $color="textMuted">
      {time}
    </Div>
  </Div>
);
