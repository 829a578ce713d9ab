/*
 * Draws the states of a kind of workload twice, as text and as a coloured bar with a legend in its
 * tooltip. Both get their numbers from countStatuses, so they agree in counts and order, the most
 * urgent first. The text is hidden from assistive technology, because the label of the bar says
 * the same.
 */
import { upperFirst } from "es-toolkit";
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { StatusBrick } from "#ui/components/indicators/status-bricks.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import {
  countStatuses,
  type StatusWord,
  statusColors,
  type WorkloadSummary,
} from "./workload-statuses.ts";

type Counts = ReturnType<typeof countStatuses>;

/**
 * For "failed" this gives var(--colorError), so the colour follows the theme.
 */
const getBackground = (word: StatusWord) => ({ backgroundColor: `var(--${statusColors[word]})` });

const Legend = ({ counts }: { readonly counts: Counts }) =>
  counts.map(([word, count]) => (
    <Div key={word} $flex={{ gap: "xs", verticalAlign: "center" }}>
      <StatusBrick $style={getBackground(word)} />
      {upperFirst(word)}: {count}
    </Div>
  ));

type Props = ComponentProps<typeof Div> & { readonly workload: Pick<WorkloadSummary, "status"> };

/** "3 failed, 2 pending", for who can't tell the colours apart. */
export const WorkloadStatusText = observer(({ workload, ...props }: Props) => (
  <Div $font={{ textOverflow: "ellipsis" }} $flexChild aria-hidden {...props}>
    {countStatuses(workload.status.get())
      .map(([word, count]) => `${count} ${word}`)
      .join(", ")}
  </Div>
));

/** Shows by the lengths of its colours in which states the objects of a kind are. */
export const WorkloadStatusBar = observer(({ workload, ...props }: Props) => {
  // The counts serve as flexGrow: one failed and two running objects share the width 1 to 2.
  // Without any objects the label is "None", there is no tooltip, and a single vague block fills
  // the bar, which would otherwise be blank.
  const counts = countStatuses(workload.status.get());

  return (
    <Div
      role="img"
      aria-label={
        counts.map(([word, count]) => `${upperFirst(word)}: ${count}`).join(", ") || "None"
      }
      $flex
      $height="xxs"
      $tooltip={counts.length > 0 && getTooltipProps({ Content: Legend, contentProps: { counts } })}
      {...props}
    >
      {counts.map(([word, count]) => (
        <Div key={word} $style={{ flexGrow: count, ...getBackground(word) }} />
      ))}
      {counts.length === 0 && (
        <Div $style={{ flexGrow: 1, backgroundColor: "var(--colorVague)" }} />
      )}
    </Div>
  );
});
