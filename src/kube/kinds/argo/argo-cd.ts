import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";
import { declareArgoKind } from "./declare-argo-kind.ts";

export type ApplicationSource = {
  readonly repoURL?: string;
  readonly path?: string;
  readonly chart?: string;
  readonly targetRevision?: string;
  readonly ref?: string;
};

/** A cluster by its address or its name, and a namespace of it. */
export type ApplicationDestination = {
  readonly server?: string;
  readonly name?: string;
  readonly namespace?: string;
};

export type SyncPolicy = {
  readonly automated?: {
    readonly enabled?: boolean;
    readonly prune?: boolean;
    readonly selfHeal?: boolean;
  };
  readonly syncOptions?: readonly string[];
  readonly retry?: object;
};

type ArgoCondition = {
  readonly type: string;
  readonly status?: string;
  readonly reason?: string;
  readonly message?: string;
  readonly lastTransitionTime?: string;
};

type ApplicationSpec = {
  readonly project: string;
  readonly source: ApplicationSource;
  readonly sources: readonly ApplicationSource[];
  readonly destination: ApplicationDestination;
  readonly syncPolicy: SyncPolicy;
};

type OperationState = {
  readonly phase?: string;
  readonly message?: string;
  readonly startedAt?: string;
  readonly finishedAt?: string;
};

type ResourceStatus = {
  readonly group?: string;
  readonly version?: string;
  readonly kind?: string;
  readonly namespace?: string;
  readonly name?: string;
  readonly status?: string;
  readonly health?: { readonly status?: string; readonly message?: string };
};

type Deployment = {
  readonly id?: number;
  readonly revision?: string;
  readonly revisions?: readonly string[];
  readonly deployedAt?: string;
};

type ApplicationStatus = {
  readonly sync: {
    readonly status?: string;
    readonly revision?: string;
    /** With several sources, one for each. */
    readonly revisions?: readonly string[];
  };
  readonly health: { readonly status?: string; readonly message?: string };
  readonly resources: readonly ResourceStatus[];
  readonly conditions: readonly ArgoCondition[];
  readonly operationState: OperationState;
  readonly reconciledAt: string;
  readonly sourceType: string;
  readonly summary: { readonly images?: readonly string[] };
  readonly history: readonly Deployment[];
};

const readSources = ({ source, sources = [] }: Partial<ApplicationSpec> = {}) =>
  sources.length > 0 ? sources : source ? [source] : [];

/** An object that an application has in a cluster. */
export type ManagedResource = {
  readonly group: string;
  readonly version: string;
  readonly kind: string;
  readonly namespace: string;
  readonly name: string;
  readonly apiVersion: string;
  readonly syncStatus: string | undefined;
  readonly healthStatus: string | undefined;
};

export class Application extends KubeObjectWithHandedOutMethods<
  ApplicationSpec,
  ApplicationStatus
> {
  static readonly kind = "Application";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/applications";
  /** What it is being told to do. Its controller takes that away as it begins. */
  declare readonly operation?: object;

  getProject(): string | undefined {
    return this.spec.project;
  }

  getDestination(): ApplicationDestination | undefined {
    return this.spec.destination;
  }

  getSyncPolicy(): SyncPolicy | undefined {
    return this.spec.syncPolicy;
  }

  getSources(): readonly ApplicationSource[] {
    return readSources(this.spec);
  }

  getSyncStatus(): string | undefined {
    return this.status?.sync?.status;
  }

  isOutOfSync(): boolean {
    return this.getSyncStatus() === "OutOfSync";
  }

  getRevision(): string | undefined {
    return this.status?.sync?.revision;
  }

  /** One for each source. */
  getRevisions(): readonly string[] {
    const { revision, revisions = [] } = this.status?.sync ?? {};

    return revisions.length > 0 ? revisions : revision ? [revision] : [];
  }

  getHealthStatus(): string | undefined {
    return this.status?.health?.status;
  }

  getHealthMessage(): string | undefined {
    return this.status?.health?.message;
  }

  isHealthy(): boolean {
    return this.getHealthStatus() === "Healthy";
  }

  getTargetRevision(): string {
    return this.getSources()[0]?.targetRevision ?? "HEAD";
  }

  getManagedResources(): readonly ManagedResource[] {
    return (this.status?.resources ?? []).flatMap(
      ({ group = "", version = "", kind, namespace = "", name, status, health }) =>
        kind && name
          ? [
              {
                group,
                version,
                kind,
                namespace,
                name,
                apiVersion: group ? `${group}/${version}` : version,
                syncStatus: status,
                healthStatus: health?.status,
              },
            ]
          : [],
    );
  }

  getConditions(): readonly ArgoCondition[] {
    return this.status?.conditions ?? [];
  }

  getOperationState(): OperationState | undefined {
    return this.status?.operationState;
  }

  isOperationInProgress(): boolean {
    const state = this.getOperationState();

    return state !== undefined && !state.finishedAt;
  }

  getReconciledAt(): string | undefined {
    return this.status?.reconciledAt;
  }

  getSourceType(): string | undefined {
    return this.status?.sourceType;
  }

  getSummaryImages(): readonly string[] {
    return this.status?.summary?.images ?? [];
  }

  getHistory(): readonly Deployment[] {
    return this.status?.history ?? [];
  }
}

type ApplicationSetSpec = {
  readonly generators: readonly object[];
  readonly goTemplate: boolean;
  readonly template: { readonly spec?: Partial<ApplicationSpec> };
};

/** Makes applications after one template. */
export class ApplicationSet extends KubeObjectWithHandedOutMethods<
  ApplicationSetSpec,
  { readonly conditions: readonly ArgoCondition[] }
> {
  static readonly kind = "ApplicationSet";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/applicationsets";

  getGeneratorTypes(): readonly string[] {
    return (this.spec.generators ?? []).flatMap((generator) => Object.keys(generator));
  }

  isGoTemplate(): boolean {
    return this.spec.goTemplate === true;
  }

  getTemplateProject(): string | undefined {
    return this.spec.template?.spec?.project;
  }

  getTemplateDestination(): ApplicationDestination | undefined {
    return this.spec.template?.spec?.destination;
  }

  getTemplateSource(): ApplicationSource | undefined {
    const { source, sources } = this.spec.template?.spec ?? {};

    return source ?? sources?.[0];
  }

  getTemplateSources(): readonly ApplicationSource[] {
    return readSources(this.spec.template?.spec);
  }

  getConditions(): readonly ArgoCondition[] {
    return this.status?.conditions ?? [];
  }

  getConditionByType(wanted: string): ArgoCondition | undefined {
    return this.getConditions().find(({ type }) => type === wanted);
  }
}

type ProjectRole = {
  readonly name: string;
  readonly description?: string;
  readonly policies?: readonly string[];
  readonly groups?: readonly string[];
};

type AppProjectSpec = {
  readonly description: string;
  readonly sourceRepos: readonly string[];
  readonly destinations: readonly ApplicationDestination[];
  readonly roles: readonly ProjectRole[];
};

/** What some applications may deploy, and where to. */
export class AppProject extends KubeObjectWithHandedOutMethods<AppProjectSpec> {
  static readonly kind = "AppProject";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/appprojects";

  getDescription(): string | undefined {
    return this.spec.description;
  }

  getSourceRepos(): readonly string[] {
    return this.spec.sourceRepos ?? [];
  }

  getDestinations(): readonly ApplicationDestination[] {
    return this.spec.destinations ?? [];
  }

  getRoles(): readonly ProjectRole[] {
    return this.spec.roles ?? [];
  }
}

export const applicationsKindBunch = declareArgoKind(Application);
export const applicationSetsKindBunch = declareArgoKind(ApplicationSet);
export const appProjectsKindBunch = declareArgoKind(AppProject);
