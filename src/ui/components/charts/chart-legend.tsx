/*
 * Draws a row for each series or slice of a chart, with its colour and its label. `getEntries`
 * turns the chart's data into entries, in one of two ways depending on whether the data has
 * labels, and the component renders them. It takes the same data as the chart but needs no canvas,
 * so it can be shown before the library is loaded.
 */
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { activeThemeInjectionToken, type Theme } from "#settings/themes/contracts.ts";
import { StatusBrick } from "#ui/components/indicators/status-bricks.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import type { ChartData } from "./chart.tsx";
import { getDrawnColor } from "./drawn-colors.ts";

type Entry = {
  readonly label: string;
  readonly color: string | undefined;
  readonly tooltip?: string | undefined;
};

const getEntries = (
  { labels, datasets }: ChartData,
  legendColors: readonly string[] | undefined,
  theme: Theme,
): readonly Entry[] => {
  // Without labels each dataset is a series and gets an entry of its own, in the colour that
  // `BarChart` draws it in.
  if (!labels) {
    return datasets.map(({ label = "", borderColor, tooltip }) => ({
      label,
      color: borderColor && getDrawnColor(borderColor, theme),
      tooltip,
    }));
  }

  // With labels the entries are slices, and the colours of the first ring stand for all rings.
  const sliceColors = datasets[0]?.backgroundColor;

  // A legend colour goes before that of the slice, index by index. Given ["#00ff00"] and slices of
  // green, red and orange, the entries are "#00ff00", red and orange. A single string as
  // `backgroundColor` gives no colour here.
  return labels.map((label, index) => ({
    label,
    color: legendColors?.[index] ?? (Array.isArray(sliceColors) ? sliceColors[index] : undefined),
  }));
};

/** Shows also a colour that is nearly that of the theme. */
const outline = { boxShadow: "0 0 0 1px color-mix(in srgb, currentColor 35%, transparent)" };

/** Which colour stands for what. Labels are unique within one. */
export const OstrelChartLegend = observer(
  ({
    data,
    legendColors,
    ...props
  }: ComponentProps<typeof Div> & {
    readonly data: ChartData;
    readonly legendColors?: readonly string[];
  }) => {
    // Read while rendering, so that the observer draws the colours anew when the theme changes.
    const theme = useInject(activeThemeInjectionToken).get();

    return (
      <Div {...props}>
        {getEntries(data, legendColors, theme).map(({ label, color, tooltip }) => (
          <Div key={label} $flex={{ gap: "xxs", verticalAlign: "center" }}>
            <StatusBrick
              $flexChild="fixed"
              {...(color
                ? { style: { ...outline, background: color } }
                : { $backgroundColor: undefined })}
            />
            <Span {...(tooltip && { $tooltip: tooltip })}>{label}</Span>
          </Div>
        ))}
      </Div>
    );
  },
);
