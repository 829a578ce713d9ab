/*
 * Runs node-exporter on the Linux nodes and offers its metrics to Prometheus through a service.
 * The labels name and phase tie the two together, so a change to either label has to be made in
 * both.
 */
import type { TemplateFile } from "#kube/manifests/contracts.ts";
import { onLinux } from "./on-linux.ts";

/**
 * The toleration names no key, so it covers every NoSchedule taint, such as that of control plane
 * nodes, but no NoExecute taint. The program would otherwise measure its own container, so the
 * node's directories are mounted under /host, read-only, and the path arguments must match those
 * mounts. The selector can't be changed on a DaemonSet that exists.
 */
export const nodeExporterDaemonSet: TemplateFile = {
  filePath: "10-node-exporter-ds.yml.hb",
  contents: `
{{#if nodeExporter.enabled}}
apiVersion: apps/v1
kind: DaemonSet
metadata:
  name: node-exporter
  namespace: ostrel-metrics
spec:
  updateStrategy:
    type: RollingUpdate
    rollingUpdate:
      maxUnavailable: 1
  selector:
    matchLabels:
      name: node-exporter
      phase: prod
  template:
    metadata:
      labels:
        name: node-exporter
        phase: prod
    spec:${onLinux}
      tolerations:
      - effect: NoSchedule
        operator: Exists
      securityContext:
        runAsNonRoot: true
        runAsUser: 65534
        seccompProfile:
          type: RuntimeDefault
      containers:
      - name: node-exporter
        image: quay.io/prometheus/node-exporter:v1.7.0
        args:
        - --path.procfs=/host/proc
        - --path.sysfs=/host/sys
        - --path.rootfs=/host/root
        - --collector.filesystem.ignored-mount-points=^/(dev|proc|sys|var/lib/docker|var/lib/containerd|var/lib/containers/.+)($|/)
        - --collector.filesystem.ignored-fs-types=^(autofs|binfmt_misc|cgroup|configfs|debugfs|devpts|devtmpfs|fusectl|hugetlbfs|mqueue|overlay|proc|procfs|pstore|rpc_pipefs|securityfs|sysfs|tracefs)$
        ports:
        - name: metrics
          containerPort: 9100
        resources:
          requests:
            cpu: 10m
            memory: 24Mi
          limits:
            cpu: 200m
            memory: 100Mi
        volumeMounts:
        - name: proc
          mountPath: /host/proc
          readOnly: true
        - name: sys
          mountPath: /host/sys
          readOnly: true
        - name: root
          mountPath: /host/root
          readOnly: true
      volumes:
      - name: proc
        hostPath:
          path: /proc
      - name: sys
        hostPath:
          path: /sys
      - name: root
        hostPath:
          path: /
{{/if}}
`,
};

/**
 * Without an address of its own, it merely lists the pods. The scrape job goes to each endpoint
 * directly, at 9100 and not at 80, which gets one target for each node.
 */
export const nodeExporterService: TemplateFile = {
  filePath: "11-node-exporter-svc.yml",
  contents: `
apiVersion: v1
kind: Service
metadata:
  name: node-exporter
  namespace: ostrel-metrics
  annotations:
    prometheus.io/scrape: "true"
spec:
  type: ClusterIP
  clusterIP: None
  selector:
    name: node-exporter
    phase: prod
  ports:
  - name: metrics
    protocol: TCP
    port: 80
    targetPort: 9100
`,
};
