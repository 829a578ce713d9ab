/*
 * Declares what the navigator's menus offer for AWS profiles: adding one at the root, and
 * renaming, choosing regions, updating keys and removing on a profile. Adding, renaming and
 * removing are bound to AWS kinds through shared factories. The other two hand the entity's id and
 * a phase to the shared mending function, which row.tsx calls as well.
 */
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import { awsEksCloud } from "#clouds/accounts/contracts.ts";
import {
  getAddingInNavigatorInjectableBunch,
  getRemoveMenuItemInjectableBunch,
  getRenameMenuItemInjectableBunch,
} from "#clouds/accounts/page/contracts.ts";
import {
  type AwsProfileSpec,
  awsEksAddProfilePlaceholderKind,
  awsEksRootKind,
  awsProfileKind,
  awsProfilePhases,
} from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { defaultAwsProfile, getAwsProfileMenuItemInjectableBunch } from "./contracts.ts";
import { mendAwsProfileInjectable } from "./mending.tsx";

/**
 * Both items made here count from this base, 10 and 20 above it, which leaves room for others
 * between them.
 */
const { item } = navigatorItemDropDownMenuOrderNumbers;

type OfEntity = { readonly entity: Entity };

export const addingAwsProfiles = getAddingInNavigatorInjectableBunch({
  cloud: awsEksCloud,
  rootKind: awsEksRootKind,
  placeholderKind: awsEksAddProfilePlaceholderKind,
  label: "Add profile",
});

export const renameMenuItem = getRenameMenuItemInjectableBunch({
  id: "rename-aws-profile-menu-item",
  kind: awsProfileKind,
});

export const chooseRegionsMenuItem = getAwsProfileMenuItemInjectableBunch({
  id: "choose-aws-regions-menu-item",
  orderNumber: item + 10,
  Component: ({ entity }: OfEntity) => {
    const mend = useInject(mendAwsProfileInjectable);

    // The phase is fixed rather than read from the entity's status, so regions can be chosen again
    // for a profile that has no problem.
    return (
      <DropDownMenuAction $onClick={() => mend(entity.metadata.id, awsProfilePhases.regionsNeeded)}>
        Choose regions
      </DropDownMenuAction>
    );
  },
});

export const updateSessionTokenMenuItem = getAwsProfileMenuItemInjectableBunch({
  id: "update-aws-session-token-menu-item",
  orderNumber: item + 20,
  Component: ({ entity }: OfEntity) => {
    const mend = useInject(mendAwsProfileInjectable);

    // A profile with SSO settings gets no item, as its credentials come from a sign-in and not
    // from pasted keys.
    return (entity.spec as AwsProfileSpec).sso ? null : (
      <DropDownMenuAction $onClick={() => mend(entity.metadata.id, awsProfilePhases.keysNeeded)}>
        Update session token
      </DropDownMenuAction>
    );
  },
});

export const removeMenuItem = getRemoveMenuItemInjectableBunch({
  cloud: awsEksCloud,
  kind: awsProfileKind,
  // Compares the id, not the shown name, so the default profile can't be removed here.
  canRemove: ({ metadata }) => metadata.id !== defaultAwsProfile,
});
