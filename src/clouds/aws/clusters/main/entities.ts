/*
 * Hangs the AWS profiles below the EKS root and the clusters below each profile. Each source names
 * the kind of its parent and returns something observable for the children. The two levels are
 * joined by the profile's name, which is the id of its entity and the key for its clusters.
 */
import { computed } from "mobx";
import { getCloudRootInjectableBunch, orPlaceholder } from "#clouds/accounts/main/contracts.ts";
import {
  type AwsProfile,
  awsEksAddProfilePlaceholderKind,
  awsEksRootKind,
  awsProfileKind,
} from "#clouds/aws/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type ContributedEntity,
  createUnknown,
  entityApiVersion,
  entitySourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { clustersOfAwsProfileInjectable } from "./profile-clusters.ts";
import { awsProfilesInjectable } from "./profiles.ts";

export const awsEksRoot = getCloudRootInjectableBunch({
  kind: awsEksRootKind,
  sourceId: "aws-eks-root",
  id: "AWS-EKS-ROOT",
  name: "EKS",
});

const addProfilePlaceholder = {
  kind: awsEksAddProfilePlaceholderKind,
  id: "aws-eks-add-profile",
  name: "Add profile",
};

/**
 * The name must stay the id, since the source of the clusters passes that id on as the profile
 * name.
 */
const createProfile = (profile: AwsProfile): ContributedEntity => ({
  apiVersion: entityApiVersion,
  kind: awsProfileKind,
  metadata: { id: profile.name, name: profile.name },
  spec: profile,
});

export const awsProfilesEntitySourceInjectable = getInjectable({
  id: "aws-profiles-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    id: "aws-profiles",
    forParentEntityKind: { apiVersion: entityApiVersion, kind: awsEksRootKind },
    onlyWhileWatched: true,
    watchChildrenFor: ({ entity }) => {
      const profiles = di.inject(awsProfilesInjectable);

      return computed(() => {
        // Until the root is available the children count as unknown, which is not the same as
        // having none.
        if (entity.get().status?.phase !== "available") {
          return createUnknown();
        }

        // Profiles that are not loaded yet arrive as undefined, and orPlaceholder gets that
        // undefined instead of an empty list.
        return orPlaceholder(profiles.get()?.map(createProfile), addProfilePlaceholder);
      });
    },
  }),
});

export const awsClustersEntitySourceInjectable = getInjectable({
  id: "aws-clusters-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    id: "aws-profiles",
    forParentEntityKind: { apiVersion: entityApiVersion, kind: awsProfileKind },
    onlyWhileWatched: true,
    watchChildrenFor: ({ entity }) =>
      di.inject(clustersOfAwsProfileInjectable, entity.get().metadata.id),
  }),
});
