/*
 * Declares the kinds of catalog entities that AWS brings, each as a folder that can hold others or
 * as a leaf. Only the profile's declaration has a schema for its data.
 */
import { z } from "zod";
import { declareEntities } from "#catalog/entities/contracts.ts";
import {
  awsEksAddProfilePlaceholderKind,
  awsEksRootKind,
  awsProfileKind,
  eksClusterInCreationKind,
} from "./contracts.ts";

export const awsEksRootEntityDeclarationInjectable = declareEntities(
  "aws-eks-root-entity-declaration",
  {
    kind: awsEksRootKind,
    subKind: "folder",
    orderNumber: 200,
  },
);

/**
 * Only `sso` is required. The expiration is an ISO string such as "2030-01-01T00:00:00Z", while
 * kept credentials hold it as a number of milliseconds, so it has to be converted on the way.
 */
export const awsProfileEntityDeclarationInjectable = declareEntities(
  "aws-profile-entity-declaration",
  {
    kind: awsProfileKind,
    subKind: "folder",
    schema: z.object({
      sso: z.boolean(),
      expiration: z.iso.datetime().optional(),
      name: z.string().optional(),
      ssoAccountId: z.string().optional(),
    }),
  },
);

export const eksClusterInCreationEntityDeclarationInjectable = declareEntities(
  "aws-eks-cluster-in-creation-entity-declaration",
  {
    kind: eksClusterInCreationKind,
    subKind: "leaf",
  },
);

export const awsEksAddProfilePlaceholderEntityDeclarationInjectable = declareEntities(
  "aws-eks-add-profile-placeholder-entity-declaration",
  {
    kind: awsEksAddProfilePlaceholderKind,
    subKind: "leaf",
  },
);
