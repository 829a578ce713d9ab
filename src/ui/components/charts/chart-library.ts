/*
 * Sets up Chart.js as a side effect of being imported, and exports `Chart` once dates and parts
 * are in place.
 */
import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  Colors,
  DoughnutController,
  Legend,
  LinearScale,
  PointElement,
  TimeScale,
  TimeSeriesScale,
  Tooltip,
} from "chart.js";
import annotationPlugin from "chartjs-plugin-annotation";
import zoomPlugin from "chartjs-plugin-zoom";
import { lendDatesToCharts } from "./chart-dates.ts";
import { HighestMaxPlugin } from "./highest-max.ts";

// A bundle of its own, which is loaded with the first chart.

lendDatesToCharts();
// Chart.js can only draw with registered parts, so another type of chart needs its controller and
// elements here. Plugins registered here run for every chart, unlike those given to one.
Chart.register(
  Colors,
  BarController,
  BarElement,
  CategoryScale,
  LinearScale,
  TimeScale,
  TimeSeriesScale,
  Legend,
  DoughnutController,
  ArcElement,
  PointElement,
  Tooltip,
  annotationPlugin,
  zoomPlugin,
  HighestMaxPlugin,
);

export { Chart };
