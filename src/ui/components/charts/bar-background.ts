import type { ChartType, Plugin } from "chart.js";

declare module "chart.js" {
  // The library finds the options of a plugin by its id.
  interface PluginOptionsByType<TType extends ChartType> {
    background: { readonly color?: string } | false;
  }
}

/** Faint stripes between the times of the axis, along which the eye finds when something was. */
export const barChartBackgroundPlugin: Plugin = {
  id: "background",

  beforeDatasetsDraw: ({ ctx, chartArea, scales: { x } }, _args, { color }) => {
    if (!x || !color) {
      return;
    }

    const edges = [chartArea.left, ...x.ticks.map((_, index) => x.getPixelForTick(index))];
    ctx.save();
    ctx.fillStyle = color;

    for (let index = 0; index < edges.length; index += 2) {
      const left = edges[index] ?? chartArea.left;
      const right = edges[index + 1] ?? chartArea.right;
      ctx.fillRect(left, chartArea.top, right - left, chartArea.height);
    }

    ctx.restore();
  },
};
