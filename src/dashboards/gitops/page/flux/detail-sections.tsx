/*
 * Renders where a Flux object deploys from and which objects deploy from a source. Two indexes
 * over the stores of Flux kinds do the lookups: one finds the address of a Git repository by name
 * and namespace, the other lists Kustomizations and Helm releases together. The observer
 * components get them by injection and call `get()` while rendering, which ties the output to the
 * stores. A value that a kind lacks travels on as undefined down to its row, which then shows
 * nothing.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { gitCommitUrl } from "#core/utilities/texts/git-commit-url.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import {
  type FluxDeployer,
  HelmRelease,
  helmReleasesKindBunch,
  Kustomization,
  kustomizationsKindBunch,
} from "#kube/kinds/flux/deployers.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import { type FluxSource, gitRepositoriesKindBunch } from "#kube/kinds/flux/sources.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { LocalRefLinkButton } from "#resources/details/page/links.tsx";
import { ExternalUrl } from "#resources/details/page/texts.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { LinkedObjects } from "./linked-objects.tsx";
import { getSourceReference, referencesThisSource } from "./references.ts";

/** A row of the details, which is left out where there is nothing to show. */
const Row = ({ name, children }: { readonly name: string; readonly children: ReactNode }) =>
  children !== undefined && children !== "" && <DrawerItem name={name}>{children}</DrawerItem>;

/**
 * Undefined is passed through rather than read as "No", so a field nobody has set loses its row,
 * while an explicit false is still shown.
 */
const toYesOrNo = (isIt: boolean | undefined) =>
  isIt === undefined ? undefined : isIt ? "Yes" : "No";

/** A revision that links to its commit, where that is known. */
const renderRevision = (
  revision: string | undefined,
  repositoryUrl: string | undefined,
): ReactNode => {
  // Both parts are needed for a commit link. A missing or empty one makes the whole expression
  // falsy, and `gitCommitUrl` is not called.
  const url = revision && repositoryUrl && gitCommitUrl(repositoryUrl, revision);

  // Without a link the bare revision is returned, and an undefined one makes the row around it
  // disappear.
  return url ? <ExternalUrl url={url} label={revision} /> : revision;
};

/** The address of the repository that an object deploys from. */
export const repositoryOfDeployer = declareIndex({
  id: "flux-repository-of-deployer",
  names: ["name", "namespace"],
  stores: [gitRepositoriesKindBunch.storeInjectionToken],
  // The stores arrive in the order of `stores`. A repository that is not found yields undefined,
  // which later means a revision without a link.
  find: ([repositories], { name, namespace }) => repositories.getByName(name, namespace)?.getUrl(),
});

/** The facts of a Kustomization or a Helm release: what it brings into the cluster, and where from. */
export const FluxReconcilerDetails = observer(({ object, ...tab }: DetailsProps<FluxDeployer>) => {
  const getRepositoryUrl = useInject(repositoryOfDeployer.forInjectionToken, tab);
  const source = getSourceReference(object);
  // Commit links are sought for Git repositories only; for another kind of source the address
  // stays undefined and revisions are plain text. The index takes a string as namespace, hence the
  // empty one where the reference has none.
  const repositoryUrl =
    source?.kind === "GitRepository"
      ? getRepositoryUrl({ name: source.name, namespace: source.namespace ?? "" }).get()
      : undefined;
  const applied = object.getLastAppliedRevision();
  // Shown only where it differs from the applied revision. With "a" applied and "b" attempted,
  // both rows appear; with "a" twice, one does. An undefined attempt also differs from "a", but
  // its row is then dropped for having no content.
  const attempted = object.getLastAttemptedRevision();
  const release = object instanceof HelmRelease ? object : undefined;
  // At most one of `release` and `kustomization` is set, so the rows of the other kind get
  // undefined and vanish without a check of their own.
  const kustomization = object instanceof Kustomization ? object : undefined;
  // Guards the joined text below: chart "web" with version "2" reads "web @ 2", and without a
  // version just "web".
  const chart = release?.getChartName();

  /** Many namespaces have a source or a Kustomization of the same name. */
  const toScopedLink = ({
    namespace = object.getNs(),
    ...reference
  }: {
    readonly apiVersion: string;
    readonly kind: string;
    readonly name: string;
    /**
     * Left out, it becomes the namespace of the object itself. Seen from an object in "apps", a
     * reference to "web" there reads "web", and one into "infra" reads "infra/web".
     */
    readonly namespace?: string | undefined;
  }) => (
    <LocalRefLinkButton {...reference} {...tab} namespace={namespace}>
      {namespace === object.getNs() ? reference.name : `${namespace}/${reference.name}`}
    </LocalRefLinkButton>
  );

  return (
    <>
      {source && (
        <Row name="Source">
          {source.kind} {toScopedLink(source)}
        </Row>
      )}
      <Row name="Chart">
        {chart && [chart, release?.getChartVersion()].filter(Boolean).join(" @ ")}
      </Row>
      <Row name="Deployed chart version">{release?.getDeployedRevision()?.chartVersion}</Row>
      <Row name="App version">{release?.getDeployedRevision()?.appVersion}</Row>
      <Row name="Path">{kustomization?.getPath()}</Row>
      <Row name="Release name">{release?.spec.releaseName}</Row>
      <Row name="Target namespace">{object.spec.targetNamespace}</Row>
      <Row name="Prune">{toYesOrNo(kustomization?.spec.prune)}</Row>
      {object.getDependsOn().length > 0 && (
        <Row name="Depends on">
          {toLines(
            object
              .getDependsOn()
              .map(({ name, namespace }) =>
                toScopedLink({ apiVersion: object.apiVersion, kind: object.kind, name, namespace }),
              ),
          )}
        </Row>
      )}
      <Row name="Last applied revision">{renderRevision(applied, repositoryUrl)}</Row>
      {attempted !== applied && (
        <Row name="Last attempted revision">{renderRevision(attempted, repositoryUrl)}</Row>
      )}
    </>
  );
});

const isWebAddress = (url: string) => /^https?:\/\//.test(url);

/** Where a source gets what it holds. */
export const FluxSourceDetails = ({ object, ...tab }: DetailsProps<AnySource>) => {
  // Read without asking for the kind of source. A field that the spec does not have is undefined,
  // and its row stays away.
  const { url, endpoint, type, provider, bucketName, region, insecure, secretRef } = object.spec;

  return (
    <>
      <Row name="URL">{url && isWebAddress(url) ? <ExternalUrl url={url} /> : url}</Row>
      <Row name="Endpoint">{endpoint}</Row>
      <Row name="Reference">{object.getRefDisplay?.()}</Row>
      <Row name="Type">{type}</Row>
      <Row name="Provider">{provider}</Row>
      <Row name="Bucket">{bucketName}</Row>
      <Row name="Region">{region}</Row>
      <Row name="Insecure">{toYesOrNo(insecure)}</Row>
      <Row name="Secret">{toLink("v1", "Secret", secretRef?.name, tab, object.getNs())}</Row>
    </>
  );
};

/**
 * `getRefDisplay` is optional because not every source has to offer it, so it must be called with
 * `?.()`.
 */
type AnySource = FluxSource<{ readonly endpoint: string; readonly bucketName: string }> & {
  readonly getRefDisplay?: () => string | undefined;
};

export const fluxDeployers = declareIndex({
  id: "flux-deployers",
  names: [],
  stores: [kustomizationsKindBunch.storeInjectionToken, helmReleasesKindBunch.storeInjectionToken],
  // Kustomizations come before Helm releases, and the users of a source are handed to their table
  // in that same order.
  find: ([kustomizations, releases]): readonly FluxDeployer[] => [
    ...kustomizations.items,
    ...releases.items,
  ],
});

/** The objects that deploy from a source. */
export const FluxSourceUsedBy = observer(({ object, ...tab }: DetailsProps<FluxObject>) => {
  const getDeployers = useInject(fluxDeployers.forInjectionToken, tab);
  // The index has no names to look up by, hence the empty object. It returns the deployers of all
  // sources, and the filter keeps those that refer to this one.
  const users = getDeployers({})
    .get()
    .filter(tolerate((deployer) => referencesThisSource(object, deployer)));

  return (
    <LinkedObjects
      {...tab}
      objects={users.map((user) => ({
        apiVersion: user.apiVersion,
        kind: user.kind,
        name: user.getName(),
        namespace: user.getNs(),
      }))}
      emptyText="Not referenced by any Kustomization or Helm Release"
    />
  );
});
