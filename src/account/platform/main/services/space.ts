import type {
  InvitationDomain,
  NewSpace,
  Space,
  SpaceCluster,
} from "#account/platform/contracts.ts";
import {
  CantRemoveOwnerFromSpaceException,
  ClusterNotFoundException,
  ForbiddenException,
  NotFoundException,
  SpaceHasTooManyClustersException,
  SpaceNameReservedException,
  SpaceNotFoundException,
  TokenNotFoundException,
  UserNameNotFoundException,
} from "#account/platform-errors/contracts.ts";
import { createService, get, nothing, patch, post, put, remove, saying } from "../requests.ts";
import { getMessage, type StatusMap } from "../throw-expected.ts";

type SpaceName = { readonly name: string };
type ClusterOfSpace = SpaceName & { readonly clusterId: string };
type ClusterRecord = {
  readonly cluster: Partial<SpaceCluster> & { readonly space?: SpaceName };
};

/** The platform wants a slash before the query of spaces. */
const withQuery = (queryString?: string) => (queryString ? `/?${queryString}` : "");

const noSpace = (name?: string): StatusMap => ({ 404: () => new SpaceNotFoundException(name) });

const noSpaceOrCluster = ({ name, clusterId }: ClusterOfSpace): StatusMap => ({
  404: (response) =>
    getMessage(response)?.includes("Space ")
      ? new SpaceNotFoundException(name)
      : new ClusterNotFoundException(clusterId),
});

const noKubeConfig: StatusMap = { 404: saying(NotFoundException), 403: saying(ForbiddenException) };

const toFeature = (feature: string, users: readonly string[]) => ({ feature, users });

export class SpaceService extends createService({
  getOne: ({ name, queryString }: SpaceName & { readonly queryString?: string }) => {
    const operation = get<Space>`/spaces/${name}`;

    return { ...operation, path: operation.path + withQuery(queryString), errors: noSpace(name) };
  },
  getMany: (queryString?: string) => ({
    ...get<readonly Space[]>`/spaces`,
    path: `/spaces${withQuery(queryString)}`,
  }),
  createOne: (space: NewSpace) => ({
    ...post<Space>`/spaces`,
    body: space,
    errors: { 422: () => new SpaceNameReservedException(space.name) },
  }),
  updateOne: (name: string, changes: Partial<NewSpace>) => ({
    ...patch<Space>`/spaces/${name}`,
    body: changes,
    errors: {
      500: () => new TokenNotFoundException(),
      422: () => new SpaceNameReservedException(changes.name ?? ""),
    },
  }),
  deleteOne: ({ name }: SpaceName) => ({
    ...remove`/spaces/${name}`,
    ...nothing,
    errors: { 500: () => new TokenNotFoundException(), ...noSpace(name) },
  }),
  removeOneUser: ({ username, name }: SpaceName & { readonly username: string }) => ({
    ...remove`/spaces/${name}/users/${username}`,
    ...nothing,
    errors: {
      404: (response) =>
        getMessage(response)?.includes(name)
          ? new SpaceNotFoundException(name)
          : new UserNameNotFoundException(username),
      422: () => new CantRemoveOwnerFromSpaceException(username),
    },
  }),
  addSpaceFeature: (feature: string, users: readonly string[]) => ({
    ...post`/spaces/features`,
    body: toFeature(feature, users),
    errors: { 404: () => new NotFoundException() },
  }),
  removeSpaceFeature: (feature: string, users: readonly string[]) => ({
    ...remove`/spaces/features/remove`,
    options: { data: toFeature(feature, users) },
    errors: { 404: () => new NotFoundException() },
  }),

  getInvitationDomains: ({ name }: SpaceName) => ({
    ...get<readonly InvitationDomain[]>`/spaces/${name}/security/invitation-domains`,
    errors: noSpace(name),
  }),
  addInvitationDomain: ({ name, domain }: SpaceName & { readonly domain: string }) => ({
    ...post<InvitationDomain>`/spaces/${name}/security/invitation-domains`,
    body: { domain },
    errors: noSpace(name),
  }),
  deleteInvitationDomain: ({
    name,
    invitationDomainId,
  }: SpaceName & { readonly invitationDomainId: string }) => ({
    ...remove`/spaces/${name}/security/invitation-domains/${invitationDomainId}`,
    ...nothing,
    errors: { 404: () => new NotFoundException() },
  }),

  getClusters: ({ name }: SpaceName) => ({
    ...get<readonly SpaceCluster[]>`/spaces/${name}/k8sclusters`,
    errors: noSpace(name),
  }),
  getOneCluster: (cluster: ClusterOfSpace) => ({
    ...get<SpaceCluster>`/spaces/${cluster.name}/k8sclusters/${cluster.clusterId}`,
    errors: noSpaceOrCluster(cluster),
  }),
  createOneCluster: ({ cluster, name }: SpaceName & { readonly cluster: object }) => ({
    ...post<SpaceCluster>`/spaces/${name}/k8sclusters`,
    body: cluster,
    errors: { ...noSpace(name), 422: () => new SpaceHasTooManyClustersException(name) },
  }),
  updateOneCluster: ({ cluster }: ClusterRecord) => ({
    ...patch<SpaceCluster>`/spaces/${cluster.space?.name}/k8sclusters/${cluster.id}`,
    body: cluster,
    errors: noSpace(cluster.space?.name),
  }),
  replaceOneCluster: ({ cluster }: ClusterRecord) => ({
    ...put<SpaceCluster>`/spaces/${cluster.space?.name}/k8sclusters/${cluster.id}`,
    body: cluster,
    errors: noSpace(cluster.space?.name),
  }),
  deleteOneCluster: ({ clusterId, name }: ClusterOfSpace) => ({
    ...remove`/spaces/${name}/k8sclusters/${clusterId}`,
    ...nothing,
    errors: noSpace(name),
  }),
  getClusterToken: (cluster: ClusterOfSpace) => ({
    ...get`/spaces/${cluster.name}/k8sclusters/${cluster.clusterId}/token`,
    errors: noSpaceOrCluster(cluster),
  }),
  getQuarnSecret: ({ name, clusterId }: ClusterOfSpace) => ({
    ...get`/spaces/${name}/k8sclusters/${clusterId}/quarn-secret`,
    errors: noSpace(name),
  }),

  getKubeConfig: ({ name, clusterId }: ClusterOfSpace) => ({
    ...get`/spaces/${name}/k8sclusters/${clusterId}/kubeconfig-secret`,
    errors: noKubeConfig,
  }),
  createKubeConfig: ({
    name,
    clusterId,
    kubeconfig,
  }: ClusterOfSpace & { readonly kubeconfig: unknown }) => ({
    ...post`/spaces/${name}/k8sclusters/${clusterId}/kubeconfig-secret`,
    body: { value: kubeconfig },
    errors: noKubeConfig,
  }),
  updateKubeConfig: ({
    name,
    clusterId,
    kubeconfigId,
    kubeconfig,
  }: ClusterOfSpace & { readonly kubeconfigId: string; readonly kubeconfig: unknown }) => ({
    ...put`/spaces/${name}/k8sclusters/${clusterId}/kubeconfig-secret`,
    body: { id: kubeconfigId, value: kubeconfig },
    errors: noKubeConfig,
  }),
}) {}
