import {
  onEntityClickRegistrationInjectionToken,
  onEntityCreateRegistrationInjectionToken,
  startRenamingEntityInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import {
  type AwsProfileSpec,
  awsEksAddProfilePlaceholderKind,
  awsEksRootKind,
  awsProfilePhases,
} from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { askToRemoveAwsProfileInjectable } from "./changing.ts";
import {
  defaultAwsProfile,
  getAwsProfileMenuItemInjectableBunch,
  openAddAwsProfileDialogInjectionToken,
} from "./contracts.ts";
import { mendAwsProfileInjectable } from "./mending.tsx";

const uiOrigin = "navigator";
const { item } = navigatorItemDropDownMenuOrderNumbers;

const rootKind = { apiVersion: entityApiVersion, kind: awsEksRootKind };

type OfEntity = { readonly entity: Entity };

const isDefault = ({ metadata }: Entity) => metadata.id === defaultAwsProfile;

export const addProfileMenuItem = getEntityMenuItemInjectableBunch({
  id: "add-aws-profile-menu-item",
  appliesTo: rootKind,
  orderNumber: item,
  Component: () => {
    const openDialog = useInject(openAddAwsProfileDialogInjectionToken);

    return (
      <DropDownMenuAction $onClick={() => openDialog(uiOrigin)}>Add profile</DropDownMenuAction>
    );
  },
});

/** The button that the folder shows while the pointer is on it. */
export const addProfileButtonInjectable = getInjectable({
  id: "add-aws-profile-button",
  injectionToken: onEntityCreateRegistrationInjectionToken,
  instantiate: (di) => ({
    ...rootKind,
    tooltip: "Add profile",
    disabledNameInput: true,
    onCreate: async () => di.inject(openAddAwsProfileDialogInjectionToken)(uiOrigin),
  }),
});

export const clickOnPlaceholderInjectable = getInjectable({
  id: "click-on-add-aws-profile-placeholder",
  injectionToken: onEntityClickRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: awsEksAddProfilePlaceholderKind,
    onClick: () => di.inject(openAddAwsProfileDialogInjectionToken)(uiOrigin),
  }),
});

export const renameMenuItem = getAwsProfileMenuItemInjectableBunch({
  id: "rename-aws-profile-menu-item",
  orderNumber: item,
  Component: ({ entity }: OfEntity) => {
    const startRenaming = useInject(startRenamingEntityInjectionToken);

    return isDefault(entity) ? null : (
      <DropDownMenuAction
        $onClick={() => startRenaming(entity)}
        trailing={<small aria-hidden>F2</small>}
      >
        Rename
      </DropDownMenuAction>
    );
  },
});

export const chooseRegionsMenuItem = getAwsProfileMenuItemInjectableBunch({
  id: "choose-aws-regions-menu-item",
  orderNumber: item + 10,
  Component: ({ entity }: OfEntity) => {
    const mend = useInject(mendAwsProfileInjectable);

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

    return (entity.spec as AwsProfileSpec).sso ? null : (
      <DropDownMenuAction $onClick={() => mend(entity.metadata.id, awsProfilePhases.keysNeeded)}>
        Update session token
      </DropDownMenuAction>
    );
  },
});

export const removeMenuItem = getAwsProfileMenuItemInjectableBunch({
  id: "remove-aws-profile-menu-item",
  orderNumber: item + 30,
  Component: ({ entity }: OfEntity) => {
    const askToRemove = useInject(askToRemoveAwsProfileInjectable);

    return isDefault(entity) ? null : (
      <DropDownMenuAction $onClick={() => askToRemove(entity.metadata.id, uiOrigin)}>
        Remove
      </DropDownMenuAction>
    );
  },
});
