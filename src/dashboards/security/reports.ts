/*
 * Reads the reports of the Trivy Operator into Kubernetes objects that hold a small part of the
 * original. The constructor of TrivyReport cuts down metadata and content before it hands them to
 * KubeObject, so the rest of the document is not kept by these objects. Vulnerabilities and checks
 * also pass through a cache that gives equal ones the same record. Such a record may belong to
 * many reports at once, so nobody may change it. The classes at the end add only the kind, the
 * scope and the API path.
 */
import { withLruCacheFor } from "#core/utilities/functions/lru-cache.ts";
import type { Scanner, VulnerabilityRecord } from "#dashboards/registries/contracts.ts";
import { KubeObject, type KubeObjectMetadata } from "#kube/api/kube-object.ts";
import { compareFindings, noFindings, type SeverityCounts } from "./severities.ts";

// What the Trivy Operator writes into clusters. Reports are large, and there is one for every container, so only
// what is read of them is kept.

type RawSummary = Readonly<Record<string, number | undefined>>;

export type Artifact = {
  readonly repository?: string;
  readonly tag?: string;
  readonly digest?: string;
};

/**
 * A record is shared between images, so it cannot name one of them.
 */
export type ReportedVulnerability = Omit<VulnerabilityRecord, "image">;

/** A secret that lies in the files of an image. */
export type ReportedSecret = {
  readonly ruleID: string;
  readonly severity: string;
  readonly category: string;
  readonly match: string;
};

/** A rule that an object of the cluster was held against. */
export type ReportedCheck = {
  readonly checkID: string;
  readonly severity: string;
  readonly title: string;
  readonly description: string;
  readonly success: boolean;
};

/**
 * Everything is optional, as readReport leaves out what the raw report lacks.
 */
type Common = {
  readonly summary?: SeverityCounts;
  readonly updateTimestamp?: string;
  readonly scanner?: Scanner;
};

export type ImageReportContent = Common & {
  readonly artifact?: Artifact;
  readonly registry?: { readonly server?: string };
};

export type VulnerabilityReportContent = ImageReportContent & {
  /** The worst first. */
  readonly vulnerabilities?: readonly ReportedVulnerability[];
};

export type ExposedSecretReportContent = ImageReportContent & {
  readonly secrets?: readonly ReportedSecret[];
};

export type ChecksReportContent = Common & {
  /** The worst first. */
  readonly checks?: readonly ReportedCheck[];
};

/**
 * One type covers the raw form of every kind, so that readReport can serve them all. Only the
 * summary differs from what is kept: its counts still have the names that the operator gives them.
 */
type RawReport = Omit<VulnerabilityReportContent, "summary"> &
  Omit<ExposedSecretReportContent, "summary"> &
  Omit<ChecksReportContent, "summary"> & { readonly summary?: RawSummary };

/** Of what thousands of reports say alike, all share one record. */
const createSharing = <Value extends object>(getTexts: (value: Value) => readonly unknown[]) =>
  withLruCacheFor({
    // Values with the same key become the one that was cached first, and whatever the key leaves
    // out is taken from that one too. A field whose differences matter has to be part of the key.
    getKey: (value: Value) => getTexts(value).join("\n"),
    maxCacheSize: 50_000,
  })((value: Value) => value);

/**
 * primaryLink is not in the key, so records that differ only in their link share the link that was
 * seen first.
 */
const shareVulnerability = createSharing((vulnerability: ReportedVulnerability) => [
  vulnerability.vulnerabilityID,
  vulnerability.resource,
  vulnerability.installedVersion,
  vulnerability.fixedVersion,
  vulnerability.severity,
  vulnerability.title,
]);

/**
 * One rule can pass for one object and fail for another, so `success` has to be in the key.
 * Without it, a failed check could turn into a passed one from another report.
 */
const shareCheck = createSharing((check: ReportedCheck) => [
  check.checkID,
  check.severity,
  check.success,
  check.title,
]);

/**
 * The defaults are filled in before the cache is asked, so a missing title and an empty one lead
 * to the same record. Fields that are not named here are dropped.
 */
const readVulnerability = (raw: Partial<ReportedVulnerability>): ReportedVulnerability =>
  shareVulnerability({
    vulnerabilityID: raw.vulnerabilityID ?? "",
    title: raw.title ?? "",
    resource: raw.resource ?? "",
    installedVersion: raw.installedVersion ?? "",
    fixedVersion: raw.fixedVersion ?? "",
    severity: raw.severity ?? "UNKNOWN",
    primaryLink: raw.primaryLink ?? "",
  });

/**
 * Secrets do not go through a cache: each report has its own records, in the order in which it
 * lists them.
 */
const readSecret = (raw: Partial<ReportedSecret>): ReportedSecret => ({
  ruleID: raw.ruleID ?? "",
  severity: raw.severity ?? "UNKNOWN",
  category: raw.category ?? "",
  match: raw.match ?? "",
});

/**
 * A check that does not say whether it has passed counts as failed.
 */
const readCheck = (raw: Partial<ReportedCheck>): ReportedCheck =>
  shareCheck({
    checkID: raw.checkID ?? "",
    severity: raw.severity ?? "UNKNOWN",
    title: raw.title ?? "",
    description: raw.description ?? "",
    success: raw.success ?? false,
  });

/**
 * Starting from noFindings gives every severity a number, also those that the operator does not
 * count. A raw summary with just a criticalCount of 2 becomes CRITICAL 2 and HIGH, MEDIUM, LOW and
 * UNKNOWN 0.
 */
const readSummary = (raw: RawSummary): SeverityCounts => ({
  ...noFindings,
  CRITICAL: raw.criticalCount ?? 0,
  HIGH: raw.highCount ?? 0,
  MEDIUM: raw.mediumCount ?? 0,
  LOW: raw.lowCount ?? 0,
  UNKNOWN: raw.unknownCount ?? 0,
});

/**
 * What is missing gets no key at all. An empty list is truthy and is kept, which is how a scan
 * without findings differs from a report that has no list. Vulnerabilities and checks are sorted
 * once, here, so readers may rely on the worst being first.
 */
const readReport = ({
  summary,
  updateTimestamp,
  scanner,
  artifact,
  registry,
  vulnerabilities,
  secrets,
  checks,
}: RawReport) => ({
  ...(summary && { summary: readSummary(summary) }),
  ...(updateTimestamp && { updateTimestamp }),
  ...(scanner && { scanner }),
  ...(artifact && { artifact }),
  ...(registry && { registry }),
  ...(vulnerabilities && {
    vulnerabilities: vulnerabilities.map(readVulnerability).toSorted(compareFindings),
  }),
  ...(secrets && { secrets: secrets.map(readSecret) }),
  ...(checks && { checks: checks.map(readCheck).toSorted(compareFindings) }),
});

/** The roles of clusters may have names that no label can hold. They stand in an annotation then. */
const nameAnnotation = "trivy-operator.resource.name";

/**
 * Labels are kept whole, because getNote and the lookup by container name read them. Of the
 * annotations only the one with the resource name stays. Code that needs another annotation has to
 * let it through here first.
 */
const readMetadata = ({
  name,
  namespace,
  uid,
  selfLink,
  resourceVersion,
  creationTimestamp,
  ownerReferences,
  labels,
  annotations,
}: KubeObjectMetadata) => ({
  name,
  ...(namespace && { namespace }),
  uid,
  selfLink,
  resourceVersion,
  creationTimestamp,
  ownerReferences,
  labels,
  ...(annotations?.[nameAnnotation] && {
    annotations: { [nameAnnotation]: annotations[nameAnnotation] },
  }),
});

type Document = {
  readonly apiVersion?: string;
  readonly kind?: string;
  readonly metadata: KubeObjectMetadata;
  readonly report?: RawReport;
};

export class TrivyReport<Content extends Common = Common> extends KubeObject {
  /**
   * Only a type, not a field: a real one would be initialised after super() has returned and could
   * wipe out the report that was just set.
   */
  declare readonly report?: Content;

  /**
   * The cast checks nothing. A document without a report is accepted and gives an object whose
   * `report` is undefined, but one without metadata throws in readMetadata.
   */
  constructor(document: unknown) {
    const { apiVersion, kind, metadata, report } = document as Document;

    super({
      apiVersion,
      kind,
      metadata: readMetadata(metadata),
      ...(report && { report: readReport(report) }),
    });
  }

  /** What the operator has noted in a label, under the name that it or its predecessor has. */
  getNote(name: "container.name" | "resource.kind" | "resource.name"): string | undefined {
    const { labels = {} } = this.metadata;

    // For "container.name" this tries "trivy-operator.container.name" and then
    // "starboard.container.name". An empty label counts as found, since `??` passes over only null
    // and undefined.
    return labels[`trivy-operator.${name}`] ?? labels[`starboard.${name}`];
  }
}

/**
 * The path is made from the kind, in lower case with an "s" added: "VulnerabilityReport" gives
 * "vulnerabilityreports". A kind with an irregular plural would not fit.
 */
const declareReport = <Content extends Common>(kind: string, namespaced = true) =>
  class extends TrivyReport<Content> {
    static readonly kind = kind;
    static readonly namespaced = namespaced;
    static readonly apiBase = `/apis/aquasecurity.github.io/v1alpha1/${kind.toLowerCase()}s`;
  };

export class VulnerabilityReport extends declareReport<VulnerabilityReportContent>(
  "VulnerabilityReport",
) {}
export class ExposedSecretReport extends declareReport<ExposedSecretReportContent>(
  "ExposedSecretReport",
) {}
export class ConfigAuditReport extends declareReport<ChecksReportContent>("ConfigAuditReport") {}
export class RbacAssessmentReport extends declareReport<ChecksReportContent>(
  "RbacAssessmentReport",
) {}
/**
 * These reports are about roles of the whole cluster, so they belong to no namespace.
 */
export class ClusterRbacAssessmentReport extends declareReport<ChecksReportContent>(
  "ClusterRbacAssessmentReport",
  false,
) {}
