/*
 * Declares the details of the Flux kinds, from deployers and sources to images and notifications.
 * A local helper puts status, message and conditions first and adds the rows and sections of the
 * kind. Deployers mostly show sections built from components, whereas image and notification kinds
 * consist of rows that call getters. Sources combine both: rows about the fetched artifact, and
 * sections for the origin and the users. Rows and sections needed by several kinds are constants,
 * so a change to one reaches every kind that uses it.
 */
import { upperFirst } from "es-toolkit";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import {
  helmReleasesKindBunch,
  type Kustomization,
  kustomizationsKindBunch,
} from "#kube/kinds/flux/deployers.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import {
  imagePoliciesKindBunch,
  imageRepositoriesKindBunch,
  imageUpdateAutomationsKindBunch,
} from "#kube/kinds/flux/images.ts";
import {
  alertsKindBunch,
  providersKindBunch,
  receiversKindBunch,
} from "#kube/kinds/flux/notifications.ts";
import {
  bucketsKindBunch,
  externalArtifactsKindBunch,
  type FluxSource,
  gitRepositoriesKindBunch,
  helmRepositoriesKindBunch,
  ociRepositoriesKindBunch,
} from "#kube/kinds/flux/sources.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  toAge,
  toConditions,
  toLines,
  toLink,
  toReference,
} from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { FluxReconcilerDetails, FluxSourceDetails, FluxSourceUsedBy } from "./detail-sections.tsx";
import { getFluxState } from "./flux-state.ts";
import { LinkedObjects } from "./linked-objects.tsx";
import { getSourceReference } from "./references.ts";

/**
 * Taken from the second parameter of `getKindDetails`, so rows and sections follow its signature.
 * `NonNullable` strips the undefined that an optional parameter would bring along.
 */
type Options<Item extends FluxObject> = NonNullable<Parameters<typeof getKindDetails<Item>>[1]>;

/** What the details of all kinds of Flux begin with: how far it has come, and what it says of that. */
const getFluxDetails = <Item extends FluxObject>(
  declared: Pick<DeclaredKind<Item>, "kindClass">,
  options: Pick<Options<Item>, "rows" | "sections">,
) =>
  getKindDetails(declared, {
    firstRows: [
      ["Status", ({ object }) => <StatusText status={upperFirst(getFluxState(object))} />],
      ["Message", ({ object }) => object.getReadyMessage()],
      ["Conditions", ({ object }) => toConditions(object.getConditions())],
    ],
    ...options,
  });

/** The objects that a Kustomization has made. */
const Inventory = ({ object, ...tab }: DetailsProps<Kustomization>) => (
  <LinkedObjects {...tab} objects={object.getInventory()} emptyText="No objects" />
);

/**
 * Shared by Kustomizations and Helm releases. The component tells the two apart by class, so one
 * section serves both.
 */
const deployment = {
  title: "Reconciliation",
  orderNumber: 10,
  Component: FluxReconcilerDetails,
};

export const kustomizationDetails = getFluxDetails(kustomizationsKindBunch, {
  sections: [deployment, { title: "Inventory", orderNumber: 20, Component: Inventory }],
});

export const helmReleaseDetails = getFluxDetails(helmReleasesKindBunch, {
  sections: [deployment],
});

/**
 * `as const` keeps each row a pair of title and function; a plain array literal would widen to a
 * list of either. The props are annotated because no surrounding call supplies their type here.
 */
const artifactRows = [
  ["Revision", ({ object }: DetailsProps<FluxSource>) => object.getArtifactRevision()],
  ["Fetched", ({ object }: DetailsProps<FluxSource>) => toAge(object.getLastFetchedAt())],
] as const;

/**
 * Stands apart from `getSourceDetails` because external artifacts use it too, without the rest of
 * that helper.
 */
const usedBy = { title: "Used By", orderNumber: 20, Component: FluxSourceUsedBy };

/**
 * For sources whose spec says where they fetch from. The generic `Item` keeps the class of the
 * declared kind, while the shared rows need no more than a `FluxSource`.
 */
const getSourceDetails = <Item extends FluxSource>(
  declared: Pick<DeclaredKind<Item>, "kindClass">,
) =>
  getFluxDetails(declared, {
    rows: artifactRows,
    sections: [{ title: "Source", orderNumber: 10, Component: FluxSourceDetails }, usedBy],
  });

export const gitRepositoryDetails = getSourceDetails(gitRepositoriesKindBunch);
export const ociRepositoryDetails = getSourceDetails(ociRepositoriesKindBunch);
export const helmRepositoryDetails = getSourceDetails(helmRepositoriesKindBunch);
export const bucketDetails = getSourceDetails(bucketsKindBunch);

/**
 * Does not go through `getSourceDetails`: the origin is a reference to another object, shown as a
 * row, so there is no section about an address. The empty object stands in where no reference
 * exists.
 */
export const externalArtifactDetails = getFluxDetails(externalArtifactsKindBunch, {
  rows: [
    ["Made From", ({ object, ...tab }) => toReference(getSourceReference(object) ?? {}, tab)],
    ...artifactRows,
  ],
  sections: [usedBy],
});

/**
 * Asks for the getter rather than for certain classes, so a further kind can take the secret row
 * as soon as it has `getSecretRefName`.
 */
type WithSecret = FluxObject & { readonly getSecretRefName: () => string | undefined };

/**
 * The getter yields only a name, so the secret is looked for in the namespace of the object
 * itself.
 */
const secretRow = [
  "Secret",
  ({ object, ...tab }: DetailsProps<WithSecret>) =>
    toLink("v1", "Secret", object.getSecretRefName(), tab, object.getNs()),
] as const;

export const imageRepositoryDetails = getFluxDetails(imageRepositoriesKindBunch, {
  rows: [
    ["Image", ({ object }) => object.getImage()],
    ["Provider", ({ object }) => object.getProvider()],
    ["Tags", ({ object }) => object.getTagCount()],
    ["Latest Tags", ({ object }) => object.getLatestTags()],
    ["Scanned", ({ object }) => toAge(object.getLastScanTime())],
    secretRow,
  ],
});

export const imagePolicyDetails = getFluxDetails(imagePoliciesKindBunch, {
  rows: [
    [
      "Image Repository",
      ({ object, ...tab }) => {
        // The empty object makes the destructuring work for a policy without a reference: `name`
        // is then undefined, and `namespace` is that of the policy.
        const { name, namespace = object.getNs() } = object.getImageRepositoryRef() ?? {};

        return toLink(object.apiVersion, "ImageRepository", name, tab, namespace);
      },
    ],
    ["Policy", ({ object }) => object.getPolicyDescription()],
    ["Filter", ({ object }) => object.getFilterPattern()],
    ["Latest Image", ({ object }) => object.getLatestImage()],
  ],
});

export const imageUpdateAutomationDetails = getFluxDetails(imageUpdateAutomationsKindBunch, {
  rows: [
    [
      "Source",
      ({ object, ...tab }) => {
        const source = getSourceReference(object);

        // The API version comes from the reference and not from the automation, since a source is
        // of another kind.
        return source && toLink(source.apiVersion, source.kind, source.name, tab, source.namespace);
      },
    ],
    ["Strategy", ({ object }) => object.getUpdateStrategy()],
    ["Path", ({ object }) => object.getUpdatePath()],
    ["Last Run", ({ object }) => toAge(object.getLastRunTime())],
    ["Last Push", ({ object }) => toAge(object.getLastPushTime())],
    ["Last Pushed Commit", ({ object }) => object.getLastPushCommit()],
  ],
});

/**
 * The provider is linked within the namespace of the alert. Event sources and metadata are plain
 * lines, so a source reads "Kustomization web" and an entry "team: blue".
 */
export const alertDetails = getFluxDetails(alertsKindBunch, {
  rows: [
    [
      "Provider",
      ({ object, ...tab }) =>
        toLink(object.apiVersion, "Provider", object.getProviderRefName(), tab, object.getNs()),
    ],
    ["Severity", ({ object }) => object.getEventSeverity()],
    ["Summary", ({ object }) => object.getSummary()],
    [
      "Sources",
      ({ object }) => toLines(object.getEventSources().map(({ kind, name }) => `${kind} ${name}`)),
    ],
    [
      "Metadata",
      ({ object }) =>
        toLines(
          Object.entries(object.getEventMetadata()).map(([name, value]) => `${name}: ${value}`),
        ),
    ],
    ["Only", ({ object }) => toLines(object.getInclusionList())],
    ["Except", ({ object }) => toLines(object.getExclusionList())],
  ],
});

export const providerDetails = getFluxDetails(providersKindBunch, {
  rows: [
    ["Type", ({ object }) => object.getType()],
    ["Address", ({ object }) => object.getAddress()],
    ["Channel", ({ object }) => object.getChannel()],
    secretRow,
  ],
});

/**
 * Resources are listed as text of kind and name, without their namespace and without a link.
 */
export const receiverDetails = getFluxDetails(receiversKindBunch, {
  rows: [
    ["Type", ({ object }) => object.getType()],
    ["Events", ({ object }) => object.getEvents()],
    [
      "Resources",
      ({ object }) => toLines(object.getResources().map(({ kind, name }) => `${kind} ${name}`)),
    ],
    ["Webhook Path", ({ object }) => object.getWebhookPath()],
    secretRow,
  ],
});
