import type { Chart, Plugin, Scale } from "chart.js";

export type HighestMaxOptions = {
  /** Leaves room above the first data. */
  readonly scaleReserveMultiplier?: number;
  /** Follows the data again once it is so many times smaller. */
  readonly maxTooFarOffMultiplier?: number;
  readonly axis?: string;
};

const highestSeenMax = new WeakMap<Chart, number>();

/** Keeps the scale of values from shrinking while new data arrives, so that bars can be compared. */
export const HighestMaxPlugin: Plugin<"bar", HighestMaxOptions> = {
  id: "highestMax",
  defaults: { scaleReserveMultiplier: 1, maxTooFarOffMultiplier: 5, axis: "y" },

  afterDataLimits: (chart, args, { scaleReserveMultiplier, maxTooFarOffMultiplier, axis }) => {
    const { scale } = args as { readonly scale: Scale };

    if (scale.axis !== axis || chart.data.datasets.length === 0) {
      return;
    }

    const seen = highestSeenMax.get(chart);
    const isTooFarOff =
      seen !== undefined &&
      seen > scale.max * (maxTooFarOffMultiplier || 1) * (scaleReserveMultiplier || 1);
    const highest = isTooFarOff ? undefined : seen;

    if (highest !== undefined && scale.max < highest) {
      scale.max = highest;

      return;
    }

    if (highest === undefined && scaleReserveMultiplier) {
      scale.max *= scaleReserveMultiplier;
    }

    highestSeenMax.set(chart, scale.max);
  },
};
