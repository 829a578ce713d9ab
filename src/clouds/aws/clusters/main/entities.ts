import { computed } from "mobx";
import {
  type AwsProfile,
  awsEksAddProfilePlaceholderKind,
  awsEksRootKind,
  awsProfileKind,
} from "#clouds/aws/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { autoDiscoveredEntityKind } from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  createLoading,
  entityApiVersion,
  entitySourceInjectionToken,
  entityStatusSourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { clustersOfAwsProfileInjectable } from "./profile-clusters.ts";
import { awsProfilesInjectable } from "./profiles.ts";

const root: ContributedEntity = {
  apiVersion: entityApiVersion,
  kind: awsEksRootKind,
  metadata: { id: "AWS-EKS-ROOT", name: "EKS" },
};

const addProfilePlaceholder: ContributedEntity = {
  apiVersion: entityApiVersion,
  kind: awsEksAddProfilePlaceholderKind,
  metadata: { id: "aws-eks-add-profile", name: "Add profile" },
};

const createProfile = (profile: AwsProfile): ContributedEntity => ({
  apiVersion: entityApiVersion,
  kind: awsProfileKind,
  metadata: { id: profile.name, name: profile.name },
  spec: profile,
});

export const awsEksRootEntitySourceInjectable = getInjectable({
  id: "aws-eks-root-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: () => {
    const children = computed(() => [root]);

    return {
      id: "aws-eks-root",
      forParentEntityKind: { apiVersion: entityApiVersion, kind: autoDiscoveredEntityKind },
      watchChildrenFor: () => children,
    };
  },
});

export const awsEksRootEntityStatusSourceInjectable = getInjectable({
  id: "aws-eks-root-entity-status-source",
  injectionToken: entityStatusSourceInjectionToken,
  instantiate: () => {
    const status = computed(() => ({ phase: "available", reason: "" }));

    return {
      forEntityKind: { apiVersion: entityApiVersion, kind: awsEksRootKind },
      watchForEntityStatus: () => status,
    };
  },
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
        if (entity.get().status?.phase !== "available") {
          return [];
        }

        const current = profiles.get()?.map(createProfile);

        return current?.length === 0 ? [addProfilePlaceholder] : (current ?? createLoading());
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
