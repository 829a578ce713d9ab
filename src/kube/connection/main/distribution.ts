export type DistributionClues = {
  /** "v1.30.2+k3s1" */
  readonly version: string;
  /** The names of all labels of the cluster's nodes. */
  readonly nodeLabels: ReadonlySet<string>;
  /** What clouds add to the clusters that they list. */
  readonly catalogSpec: Readonly<Record<string, unknown>>;
  /** The paths that the cluster's API begins with. */
  readonly paths: readonly string[];
};

type Distribution = { readonly value: string; readonly accuracy: number };
type Detector = (clues: DistributionClues) => Distribution | undefined;

const byCloud: Detector = ({ catalogSpec }) => {
  const found = [
    ["azureSubscriptionId", "aks"],
    ["awsProfileName", "eks"],
    ["gkeProjectId", "gke"],
  ].find(([field = ""]) => catalogSpec[field]);

  return found?.[1] ? { value: found[1], accuracy: 95 } : undefined;
};

/** What the version says, or a label that all nodes of the distribution have. The first that fits holds. */
const marks: readonly (readonly [
  value: string,
  accuracy: number,
  inVersion: RegExp,
  labelPrefix?: string,
])[] = [
  ["rke", 80, /rancher|rke/i, "rke.cattle.io/"],
  ["k3s", 80, /\+k3s/],
  ["gke", 80, /-gke\./, "cloud.google.com/gke"],
  ["eks", 80, /-eks-/, "eks.amazonaws.com/"],
  ["iks", 80, /\+iks/i, "ibm-cloud.kubernetes.io/"],
  ["icp", 80, /\+icp/i],
  ["dravkube", 80, /dravkube/i],
  ["vmware", 90, /\+vmware/],
  ["vardane", 90, /vardane/i],
  ["alibaba", 90, /aliyun/, "alibabacloud.com/"],
  ["huawei", 90, /-cce/i],
  ["tencent", 90, /-tke/, "cloud.tencent.com/"],
  ["d2iq", 90, /d2iq/i],
  ["coreos", 90, /\+coreos/],
  ["vultr", 90, /vultr/i, "vke.vultr.com/"],
  ["flant", 90, /flant/i, "node.deckhouse.io/"],
  ["orb", 90, /\+orb/],
  ["kcp", 80, /kcp/],
];

const byMark: Detector = ({ version, nodeLabels, paths }) => {
  const found = marks.find(
    ([, , inVersion, prefix]) =>
      inVersion.test(version) ||
      (prefix && [...nodeLabels].some((label) => label.startsWith(prefix))),
  );

  if (found) {
    return { value: found[0], accuracy: found[1] };
  }

  if (paths.includes("/apis/project.openshift.io")) {
    return { value: "openshift", accuracy: 90 };
  }

  return version.includes("+") ? { value: "custom", accuracy: 10 } : undefined;
};

/** Names the distribution that a cluster most probably runs, if it shows. */
export const detectDistribution = (clues: DistributionClues): string | undefined =>
  [byCloud, byMark]
    .map((detect) => detect(clues))
    .filter((found) => found !== undefined)
    .toSorted((one, other) => other.accuracy - one.accuracy)[0]?.value;
