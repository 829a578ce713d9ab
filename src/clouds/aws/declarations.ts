import { z } from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import { awsEksAddProfilePlaceholderKind, awsEksRootKind, awsProfileKind } from "./contracts.ts";

export const awsEksRootEntityDeclarationInjectable = getInjectable({
  id: "aws-eks-root-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: awsEksRootKind,
    subKind: "folder" as const,
    orderNumber: 200,
    transformAndValidateSpec: result.ok,
  }),
});

export const awsProfileEntityDeclarationInjectable = getInjectable({
  id: "aws-profile-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: awsProfileKind,
    subKind: "folder" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({
        sso: z.boolean(),
        expiration: z.iso.datetime().optional(),
        name: z.string().optional(),
        ssoAccountId: z.string().optional(),
      }),
    ),
  }),
});

export const awsEksAddProfilePlaceholderEntityDeclarationInjectable = getInjectable({
  id: "aws-eks-add-profile-placeholder-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: awsEksAddProfilePlaceholderKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: result.ok,
  }),
});
