import type { Chart, ChartOptions, ChartType, Plugin } from "chart.js";
import { type ComponentProps, useEffect, useRef } from "react";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { Canvas } from "#ui/elements/elements.ts";
import { useChartLibrary } from "./load-chart-library.ts";

/** In time, in milliseconds since the epoch. */
export type ChartPoint = { readonly x: number; readonly y: number | string };

export type ChartDataset = {
  readonly id?: string;
  /** The name of a series or of a ring. */
  readonly label?: string;
  readonly data: readonly (number | ChartPoint)[];
  /** One for each slice of a pie. */
  readonly backgroundColor?: string | readonly string[];
  /** The colour of a series. */
  readonly borderColor?: string;
  /** Explains the entry in the legend. */
  readonly tooltip?: string;
  /** What the tooltip of each slice says, given its share. */
  readonly tooltipLabels?: readonly ((share: string) => string)[];
};

export type ChartData = {
  readonly labels?: readonly string[];
  readonly datasets: readonly ChartDataset[];
};

export type AnyChartOptions = ChartOptions<ChartType>;

export type ChartProps = Omit<ComponentProps<typeof Canvas>, "data"> & {
  readonly data: ChartData;
  readonly options?: AnyChartOptions | undefined;
  /** Read when the chart is drawn first, as is `plugins`. */
  readonly type?: ChartType;
  readonly plugins?: readonly Plugin[];
};

const noPlugins: readonly Plugin[] = [];

/** Any chart. Most want a `BarChart` or a `PieChart`. */
export const OstrelChart = ({
  data,
  options,
  type = "doughnut",
  plugins = noPlugins,
  ...props
}: ChartProps) => {
  const library = useChartLibrary();
  const canvas = useRef<HTMLCanvasElement>(null);
  const chart = useRef<Chart>(undefined);

  useEffect(() => {
    if (!library) {
      return;
    }

    const element = expectDefined(
      canvas.current,
      "Tried to render chart before canvas was mounted",
    );
    // The library writes into what it is given.
    const copy = { ...data, datasets: data.datasets.map((dataset) => ({ ...dataset })) } as never;

    if (chart.current) {
      chart.current.data = copy;

      if (options) {
        chart.current.options = options;
      }

      chart.current.update("none");
    } else {
      chart.current = new library.Chart(element, {
        type,
        plugins: [...plugins],
        options: { ...options },
        data: copy,
      });
    }
  }, [library, data, options, plugins, type]);

  useEffect(
    () => () => {
      chart.current?.destroy();
      chart.current = undefined;
    },
    [],
  );

  return <Canvas ref={canvas} {...props} />;
};
