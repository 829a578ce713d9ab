/*
 * Draws pairs of label and value as a grid of two columns. Each pair adds two sibling elements
 * without a wrapper, since a grid places only its direct children, and the stylesheet lets the
 * title span both columns.
 */
import { upperFirst } from "es-toolkit";
import { Fragment } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * The label is also the React key of its row, so no two rows of one table may share a label.
 */
type TooltipTableProps = {
  /** A label and its value for each row. */
  readonly data: readonly (readonly [label: string, value: string])[];
  /**
   * An empty title is left out, just like a missing one.
   */
  readonly title?: string | undefined;
};

/** Named values in a tooltip: `$tooltip={getTooltipProps({ Content: TooltipTable, contentProps: { data } })}` */
export const TooltipTable = ({ data, title }: TooltipTableProps) => (
  <div className="TooltipTable">
    {title && <div className="title">{title}</div>}
    {data.map(([label, value]) => (
      <Fragment key={label}>
        <div className="name">{upperFirst(label)}</div>
        <div className="value">{value}</div>
      </Fragment>
    ))}
  </div>
);

export const tooltipTableStylesheet = asStylesheet({
  id: "ui/components/tooltips/tooltip-table.css",
  css: `
.TooltipTable {
  display: grid;
  grid-template-columns: max-content 1fr;
  gap: var(--padding);
  align-items: center;

  > .title {
    grid-column: 1 / -1;
    color: var(--textColorAccent);
    font-weight: bold;
    text-align: center;
  }

  > .name {
    color: var(--textColorAccent);
    text-align: right;
  }

  > .value { color: var(--textColorSecondary) }
}
`,
});
