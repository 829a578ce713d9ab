/*
 * Declares lists and details for the three image kinds of Flux. Both sides read the same getters
 * of an object, so a list and its details agree on a value. The shared helpers add the state and
 * the ready message around what is given here, which is why neither appears among these columns
 * and rows.
 */
import {
  imagePoliciesKindBunch,
  imageRepositoriesKindBunch,
  imageUpdateAutomationsKindBunch,
} from "#kube/kinds/flux/images.ts";
import { toAge, toLink } from "#resources/details/page/values.tsx";
import { getTimeColumn } from "#resources/lists/page/value-columns.tsx";
import { getFluxDetails, getFluxView, secretRow, sourceColumn } from "./kind-views.tsx";
import { getSourceReference } from "./references.ts";

export const imageRepositoriesBunch = getFluxView(imageRepositoriesKindBunch, [
  ["Image", 260, (repository) => repository.getImage()],
  ["Tags", 70, (repository) => repository.getTagCount()],
  getTimeColumn("Scanned", (repository) => repository.getLastScanTime()),
]);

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

export const imagePoliciesBunch = getFluxView(imagePoliciesKindBunch, [
  ["Image Repository", 140, (policy) => policy.getImageRepositoryRef()?.name],
  ["Policy", 130, (policy) => policy.getPolicyDescription()],
  ["Latest Image", 260, (policy) => policy.getLatestImage()],
]);

export const imagePolicyDetails = getFluxDetails(imagePoliciesKindBunch, {
  rows: [
    [
      "Image Repository",
      ({ object, ...tab }) => {
        // The namespace falls back to that of the policy, both when the reference omits it and
        // when there is no reference. A policy in "apps" that refers to just "web" leads to "web"
        // in "apps".
        const { name, namespace = object.getNs() } = object.getImageRepositoryRef() ?? {};

        // The reference is read for name and namespace only, so the link borrows the API version
        // of the policy.
        return toLink(object.apiVersion, "ImageRepository", name, tab, namespace);
      },
    ],
    ["Policy", ({ object }) => object.getPolicyDescription()],
    ["Filter", ({ object }) => object.getFilterPattern()],
    ["Latest Image", ({ object }) => object.getLatestImage()],
  ],
});

export const imageUpdateAutomationsBunch = getFluxView(imageUpdateAutomationsKindBunch, [
  sourceColumn,
  ["Path", 120, (automation) => automation.getUpdatePath()],
  getTimeColumn("Last Run", (automation) => automation.getLastRunTime()),
  getTimeColumn("Last Push", (automation) => automation.getLastPushTime()),
]);

export const imageUpdateAutomationDetails = getFluxDetails(imageUpdateAutomationsKindBunch, {
  rows: [
    [
      "Source",
      ({ object, ...tab }) => {
        // Uses the same lookup as the source column of the list, so both point to the same object.
        const source = getSourceReference(object);

        // Without a source the undefined is returned as it is, and no link is built.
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
