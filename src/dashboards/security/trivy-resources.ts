/*
 * Defines the objects that stand for reports in the lists, and the builders that make them. A
 * builder copies the metadata of a report into a new object with a path of our own, and setReport
 * then fills in the content. Until that has happened an object counts as having no findings and
 * the severity UNKNOWN.
 */
import { observable, runInAction } from "mobx";
import type { Severity } from "#dashboards/registries/contracts.ts";
import { KubeObject, type KubeObjectMetadata } from "#kube/api/kube-object.ts";
import { getSyntheticPath, syntheticApiVersion } from "#kube/api/synthetic-objects.ts";
import type { ChecksReportContent } from "./reports.ts";
import { getHighestSeverity, getTotal, noFindings } from "./severities.ts";

// What the lists show of a report about an object of the cluster. No cluster knows these kinds: we make their objects.

export class TrivyResourceKubeObject extends KubeObject {
  /**
   * Not deep: the report stays the plain object it was, and observers notice only when another one
   * is set.
   */
  readonly report = observable.box<ChecksReportContent | undefined>(undefined, { deep: false });
  readonly highestSeverity = observable.box<Severity>("UNKNOWN");

  /**
   * Both boxes change in one action, so that nobody sees a new report with the old severity. A
   * summary with nothing but LOW 3 gives LOW. Without a report, or with all counts at 0, it is
   * UNKNOWN.
   */
  setReport(report: ChecksReportContent | undefined): void {
    runInAction(() => {
      this.report.set(report);
      this.highestSeverity.set(getHighestSeverity(report?.summary ?? noFindings) ?? "UNKNOWN");
    });
  }

  /** That of the object that the report is about. */
  override getName(): string {
    return this.metadata.ownerReferences?.[0]?.name ?? this.metadata.name;
  }

  /**
   * Goes by the total and not by highestSeverity, which is UNKNOWN also where nothing was found.
   */
  hasVulnerabilities(): boolean {
    return getTotal(this.report.get()?.summary ?? noFindings) > 0;
  }
}

export class ConfigAudit extends TrivyResourceKubeObject {
  static readonly kind = "ConfigAudit";
  static readonly kindTitle = "Configuration";
  static readonly namespaced = true;
  static readonly apiBase = `/apis/${syntheticApiVersion}/configaudits`;
}

export class RbacAssessment extends TrivyResourceKubeObject {
  static readonly kind = "RbacAssessment";
  static readonly kindTitle = "Rights";
  static readonly namespaced = true;
  static readonly apiBase = `/apis/${syntheticApiVersion}/rbacassessments`;
}

/** Stands in one list with those of namespaces. */
export class ClusterRbacAssessment extends TrivyResourceKubeObject {
  static readonly kind = "ClusterRbacAssessment";
  static readonly kindTitle = "Rights";
  static readonly namespaced = false;
  /**
   * The same path as for namespaces, so that one API and one store can serve both. Only the kind
   * tells them apart.
   */
  static readonly apiBase = RbacAssessment.apiBase;
}

type AboutReport = Pick<
  KubeObjectMetadata,
  "creationTimestamp" | "uid" | "name" | "namespace" | "ownerReferences" | "labels"
>;

export type ObjectBuilder = (report: AboutReport) => TrivyResourceKubeObject;

/**
 * Takes the class both as a constructor and for its static kind and path. The uid is that of the
 * report, so the object keeps its identity when it is built anew. The selfLink is not copied,
 * since the report's own would lead to the operator's resource.
 */
const getBuilder =
  (
    kindClass: (new (
      document: unknown,
    ) => TrivyResourceKubeObject) & {
      readonly kind: string;
      readonly apiBase: string;
    },
  ): ObjectBuilder =>
  ({ creationTimestamp, uid, name, namespace, ownerReferences, labels }) =>
    new kindClass({
      apiVersion: syntheticApiVersion,
      kind: kindClass.kind,
      metadata: {
        creationTimestamp,
        uid,
        name,
        namespace,
        ownerReferences,
        labels,
        selfLink: getSyntheticPath(kindClass, name, namespace),
      },
    });

export const createConfigAudit = getBuilder(ConfigAudit);
export const createRbacAssessment = getBuilder(RbacAssessment);
export const createClusterRbacAssessment = getBuilder(ClusterRbacAssessment);
