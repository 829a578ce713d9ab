import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";

export type ManifestsRequest = {
  readonly clusterId: string;
  /** In YAML, one object each. */
  readonly resources: readonly string[];
  /** Of kubectl. */
  readonly extraArgs?: readonly string[];
};

type RunOnManifests = () => (request: ManifestsRequest) => Promise<Result<string, string>>;

/** Gives what kubectl wrote. */
export const kubectlApplyAllInjectionToken = getInjectionToken2<RunOnManifests>({
  id: "kubectl-apply-all",
  cardinality: "one",
})();

export const kubectlDeleteAllInjectionToken = getInjectionToken2<RunOnManifests>({
  id: "kubectl-delete-all",
  cardinality: "one",
})();

/** Creates and changes objects as `kubectl` does. */
export type ResourceApplier = {
  /** Takes the manifest of an object that may have been copied from a cluster. */
  readonly create: (manifest: string) => Promise<Result<string>>;
  readonly patch: (
    object: ResourceDescriptor & { readonly kind: string },
    operations: readonly object[],
  ) => Promise<Result<string>>;
};

export const resourceApplierInjectionToken = getInjectionToken2<
  (clusterId: string) => ResourceApplier
>({ id: "resource-applier", cardinality: "one" })();

/** In YAML. What ends in ".hb" is a template first. */
export type TemplateFile = { readonly filePath: string; readonly contents: string };

export type RunOnStack<Given> = (
  given: Given,
  templateContext?: Readonly<Record<string, unknown>>,
  extraArgs?: readonly string[],
) => Promise<Result<string, string>>;

/** Manifests that come into a cluster together, and leave it together. */
export type ResourceStack = {
  readonly kubectlApplyFolder: RunOnStack<string>;
  readonly kubectlDeleteFolder: RunOnStack<string>;
  readonly kubectlApplyResources: RunOnStack<readonly TemplateFile[]>;
  readonly kubectlDeleteResources: RunOnStack<readonly TemplateFile[]>;
};

export const resourceStackInjectionToken = getInjectionToken2<
  (stack: { readonly clusterId: string; readonly name: string }) => ResourceStack
>({ id: "resource-stack", cardinality: "one" })();
