import type { ComponentType } from "react";
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { awsProfileKind } from "#clouds/aws/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";

/** The profile that the tools of AWS use without being told. It can't be renamed or removed. */
export const defaultAwsProfile = "default";

/** Adds a row to the menu of all AWS profiles. */
export const getAwsProfileMenuItemInjectableBunch = (item: {
  readonly id: string;
  readonly orderNumber: number;
  readonly Component: ComponentType<{ readonly entity: Entity }>;
}) =>
  getEntityMenuItemInjectableBunch({
    ...item,
    appliesTo: { apiVersion: entityApiVersion, kind: awsProfileKind },
  });

/** Lets the user add a profile. The origin names the screen that asks, for telemetry. */
export const openAddAwsProfileDialogInjectionToken = getServiceInjectionToken<
  (uiOrigin: string) => void
>("open-add-aws-profile-dialog");
