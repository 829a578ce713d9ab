/*
 * Declares the two navigator item kinds of AWS, the folder and the profile, each with the entity
 * kind it stands for and the way to its ids.
 */
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import {
  awsEksNavigatorItemKind,
  awsEksRootKind,
  awsProfileKind,
  awsProfileNavigatorItemKind,
} from "#clouds/aws/contracts.ts";

const packageName = "@k8sostrel/aws-eks-contracts";

export const awsEksNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: awsEksNavigatorItemKind,
  description: "The folder of the clusters that the user has in AWS.",
  exportedAs: { packageName, exportName: "awsEksNavigatorItemKind" },
  entityKinds: [awsEksRootKind],
  // The folder is told by its kind alone, so it has no ids.
  toIds: () => [],
});

export const awsProfileNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: awsProfileNavigatorItemKind,
  description: "A profile of AWS; its ids are the profile's name.",
  exportedAs: { packageName, exportName: "awsProfileNavigatorItemKind" },
  entityKinds: [awsProfileKind],
  // The return type promises exactly one id: a profile named "work" gives ["work"].
  toIds: ({ metadata }): [string] => [metadata.name],
});
