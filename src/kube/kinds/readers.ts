/*
 * Turns members of the kind classes into free functions that take the object as their first
 * argument. A proxy for each class hands out such a function for any name destructured from it,
 * and the function wraps plain data in the class before it reads the member. Renaming keeps
 * exports apart where classes share a member name, as Pod and Workload do with getAffinity.
 */
import { isFunction } from "es-toolkit";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";
import { CronJob } from "./cron-job/cron-job.ts";
import { DaemonSet } from "./daemon-set/daemon-set.ts";
import { Deployment } from "./deployment/deployment.ts";
import { IngressClass } from "./ingress-class/ingress-class.ts";
import { Job } from "./job/job.ts";
import { Node } from "./node/node.ts";
import { Pod } from "./pod/pod.ts";
import { Secret } from "./secret/secret.ts";
import { Service } from "./service/service.ts";
import { ServiceAccount } from "./service-account/service-account.ts";
import { Workload } from "./workload/workload.ts";

// What the classes of kinds tell of their objects, as functions: for extensions, which also have objects as plain
// data, by `podsInjectionToken` and its like. Everybody else calls the methods.

type Reader<Member> = Member extends (...options: infer Options) => infer Told
  ? (object: object, ...options: Options) => Told
  : (object: object) => Member;

/**
 * The proxy's target stays empty and only the types check names: a misspelt one would still yield
 * a function, which returns undefined when called.
 */
const readersOf = <SomeObject extends KubeObject>(KindClass: KubeObjectConstructor<SomeObject>) =>
  new Proxy({} as { readonly [Name in keyof SomeObject]: Reader<SomeObject[Name]> }, {
    // Destructuring runs this at load time, but the member is read only when the returned function
    // is called with an object.
    get:
      (_, name) =>
      (object: object, ...options: unknown[]) => {
        // Plain data gets a new instance on every call, so nothing is remembered between calls; an
        // instance is used as it is.
        const known = object instanceof KindClass ? object : new KindClass(object);
        const member = known[name as keyof SomeObject];

        // Methods need the instance as `this`, since getters such as getAllContainers call others
        // through it. A plain field is returned by its value.
        return isFunction(member) ? member.apply(known, options) : member;
      },
  });

export const { isSuspended, getNextExecutionTime } = readersOf(CronJob);

export const {
  getDesiredNumber,
  getCurrentNumber,
  getReadyNumber,
  getUpdatedNumberScheduled,
  getAvailableNumber,
} = readersOf(DaemonSet);

export const {
  getUnavailableReplicas,
  getUpdatedReplicas,
  getStrategyType: getDeploymentStrategyType,
  getProgressDeadlineSeconds,
} = readersOf(Deployment);

export const {
  getController,
  getCtrlApiGroup,
  getCtrlScope,
  getCtrlNs,
  getCtrlKind,
  getCtrlName,
  isDefault: isDefaultClass,
} = readersOf(IngressClass);

export const { getDesiredCompletions, getCompletions, getParallelism } = readersOf(Job);

export const {
  isUnschedulable,
  getOperatingSystem: getNodeOs,
  getOsImage: getNodeOsImage,
  isBottlerocketNode,
} = readersOf(Node);

export const isSchedulable = (node: object): boolean => !isUnschedulable(node);

/**
 * Options after the object reach the method: getContainerStatuses(pod, false) leaves out init
 * containers.
 */
export const {
  getInitContainers,
  getContainers,
  getAllContainers,
  getContainerStatuses,
  getVolumes,
  getConditions,
  getConditionsWithStatus,
  getStatusPhase,
  getReason,
  getQosClass,
  getNodeName,
  getStatus: getPodStatus,
  getAffinity,
  getAffinityNumber: getAffinityCount,
  getSelectedNodeOs,
  getResourceClaims,
  getResolvedResourceClaimNames,
} = readersOf(Pod);

export const { getKeys: getSecretKeys, getToken: getSecretToken } = readersOf(Secret);

export const { getPorts: getServicePorts } = readersOf(Service);

export const {
  getSecrets: getSecretReferences,
  getImagePullSecrets: getImagePullSecretReferences,
} = readersOf(ServiceAccount);

export const {
  getNodeSelectors: getTemplatedNodeSelectors,
  getTemplateLabels: getTemplatedLabels,
  getTolerations: getTemplatedTolerations,
  getAffinity: getTemplatedAffinity,
  getAffinityNumber: getTemplatedAffinityCount,
  getImages: getTemplatedImages,
  getContainerImages: getTemplatedContainerImages,
  getInitContainerImages: getTemplatedInitContainerImages,
} = readersOf(Workload);
