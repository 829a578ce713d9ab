import type { IComputedValue } from "mobx";
import { z } from "zod";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Charts of the repositories that the user has configured for helm

// Indexes are written by many programs, some of which leave the quotes away.
const text = z.coerce.string();
const optionalText = text.nullish().transform((value) => value ?? "");
const texts = z
  .array(text)
  .nullish()
  .transform((value) => value ?? []);

const chartSchema = z.strictObject({
  apiVersion: text,
  name: text.min(1),
  version: text.min(1),
  repo: text,
  created: optionalText,
  description: optionalText,
  keywords: texts,
  sources: texts,
  urls: texts,
  annotations: z
    .record(z.string(), text)
    .nullish()
    .transform((value) => value ?? {}),
  dependencies: z
    .array(z.looseObject({ name: text }))
    .nullish()
    .transform((value) => value ?? []),
  maintainers: z
    .array(z.looseObject({ name: optionalText, email: optionalText }))
    .nullish()
    .transform((value) => value ?? []),
  deprecated: z
    .boolean()
    .nullish()
    .transform((value) => value ?? false),
  kubeVersion: optionalText,
  digest: optionalText,
  home: optionalText,
  engine: optionalText,
  icon: optionalText,
  appVersion: optionalText,
  type: optionalText,
  tillerVersion: optionalText,
});

/** A version of a chart, as the index of its repository has it. */
type HelmChartData = z.infer<typeof chartSchema>;

type Problem = z.core.$ZodIssue;

/** Why something is no chart, with what it was. */
class HelmChartValidationError extends Error {
  override readonly name = "HelmChartValidationError";
  readonly problems: readonly Problem[];
  readonly data: unknown;

  constructor(problems: readonly Problem[], data: unknown) {
    super(problems.map(({ path, message }) => `"${path.join(".")}": ${message}`).join(". "));
    this.problems = problems;
    this.data = data;
  }
}

export class HelmChart {
  readonly data: HelmChartData;

  private constructor(data: HelmChartData) {
    this.data = data;
  }

  /** Fields that nobody knows are left out. Whatever else is wrong throws, unless `onError` is another one. */
  static create(data: unknown, options?: { readonly onError?: "throw" }): HelmChart;
  static create(data: unknown, options: { readonly onError: "log" }): HelmChart | undefined;
  static create(
    data: unknown,
    { onError = "throw" }: { readonly onError?: "throw" | "log" } = {},
  ): HelmChart | undefined {
    const whole = chartSchema.safeParse(data);

    if (whole.success) {
      return new HelmChart(whole.data);
    }

    const unexpected = whole.error.issues.flatMap((problem) =>
      problem.code === "unrecognized_keys" ? problem.keys : [],
    );

    if (unexpected.length > 0) {
      console.warn("HelmChart data has unexpected fields", { data, unexpected });
    }

    const known = chartSchema.strip().safeParse(data);

    if (known.success) {
      return new HelmChart(known.data);
    }

    const error = new HelmChartValidationError(known.error.issues, data);

    if (onError === "throw") {
      throw error;
    }

    console.warn("[HELM-CHART]: failed to validate data", data, error);

    return undefined;
  }

  getName = () => this.data.name;
  getVersion = () => this.data.version;
  getRepository = () => this.data.repo;
  getAppVersion = () => this.data.appVersion;
  getDescription = () => this.data.description;
  getIcon = () => this.data.icon;
  getHome = () => this.data.home;
  getMaintainers = () => this.data.maintainers;
  getKeywords = () => this.data.keywords;
  isDeprecated = () => this.data.deprecated;

  getFullName = (separator = "/") => [this.data.repo, this.data.name].join(separator);

  getId() {
    const { repo, apiVersion, name, appVersion, digest } = this.data;

    return `${repo}:${apiVersion}/${name}@${appVersion}${digest && `+${digest}`}`;
  }
}

/** The latest version of every chart that is there. */
export const requestHelmChartsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly HelmChart[]>>("request-helm-charts");

/** The latest version comes first. */
export const requestHelmChartVersionsInjectionToken = getServiceInjectionToken<
  (repository: string, name: string) => Promise<readonly HelmChart[]>
>("request-helm-chart-versions");

type RequestTextOfChart = (repository: string, name: string, version: string) => Promise<string>;

/** Rejects when helm fails, as do all that follow. */
export const requestHelmChartReadmeInjectionToken = getServiceInjectionToken<RequestTextOfChart>(
  "request-helm-chart-readme",
);

/** The values that a chart has unless it is given others, with their comments. */
export const requestHelmChartValuesInjectionToken = getServiceInjectionToken<RequestTextOfChart>(
  "request-helm-chart-values",
);

// What windows know of charts

/** The latest version of every chart, and those that came with the indexes since. */
export const helmChartsInjectionToken = getServiceInjectionToken<{
  readonly value: IComputedValue<readonly HelmChart[] | undefined>;
  readonly invalidate: () => void;
}>("helm-charts");

/** The chart that is shown beside the list of a tab. */
export const selectedHelmChartInjectionToken = getInjectionToken2<
  (tabId: string) => IComputedValue<HelmChart | undefined>
>({ id: "selected-helm-chart", cardinality: "one" })();

export const showHelmChartDetailsPanelInjectionToken = getInjectionToken2<
  (
    tabId: string,
  ) => (chart: { readonly clusterId: string; readonly chart: HelmChart }) => Promise<void>
>({ id: "show-helm-chart-details-panel", cardinality: "one" })();

export const hideHelmChartDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => () => Promise<void>
>({ id: "hide-helm-chart-details-panel", cardinality: "one" })();

/** Reads what lies at a path on this computer: a chart folder or a packaged chart. Rejects for all else. */
export const readLocalHelmChartInjectionToken =
  getServiceInjectionToken<
    (path: string) => Promise<{ readonly name: string; readonly version: string }>
  >("read-local-helm-chart");

const absolutePath = /^(?:\/|[a-z]:[\\/]|\\\\)/i;

/** Tells why a path can't name a chart on this computer. Nothing when it can. */
export const refusalOfLocalChartLocation = (path: string): string | undefined =>
  absolutePath.test(path)
    ? undefined
    : `"${path}" is not the whole path of a chart folder or a packaged chart`;

/** Finds out which repository the chart of a release comes from. The error is for the user. */
export const resolveHelmReleaseRepoInjectionToken = getServiceInjectionToken<
  (
    release: {
      readonly getChart: () => string;
      readonly getVersion: () => string;
      readonly appVersion: string;
    },
    signal: AbortSignal,
  ) => Promise<Result<string, Error>>
>("resolve-helm-release-repo");

/** A chart that is to be installed, in which version, and where. */
export type ChartToInstall = {
  readonly name: string;
  readonly repo: string;
  readonly version: string;
  readonly clusterId: string;
};

/** Lets the user install a chart, in a dock. */
export const showInstallChartTabInjectionToken = getInjectionToken2<
  (dockId: string) => (chart: ChartToInstall) => Promise<void>
>({ id: "show-install-chart-tab", cardinality: "one" })();
