/*
 * Runs Prometheus as a stateful set, with a service in front of it and a config map for rules. The
 * service and the set share one switch, while the config map for rules is rendered regardless. The
 * set mounts that map and the one with the configuration by name, and its pods can't start before
 * both exist.
 */
import type { TemplateFile } from "#kube/manifests/contracts.ts";
import { onLinux } from "./on-linux.ts";

/**
 * Others reach it at port 80, which leads to 9090 in the pod. The annotation makes Prometheus a
 * target of its own job for service endpoints.
 */
export const prometheusService: TemplateFile = {
  filePath: "03-service.yml.hb",
  contents: `
{{#if prometheus.enabled}}
apiVersion: v1
kind: Service
metadata:
  name: prometheus
  namespace: ostrel-metrics
  annotations:
    prometheus.io/scrape: "true"
spec:
  type: ClusterIP
  selector:
    name: prometheus
  ports:
  - name: web
    protocol: TCP
    port: 80
    targetPort: 9090
{{/if}}
`,
};

/**
 * Indented to lie under the key that it follows. Failing at /-/ready only takes the pod out of the
 * service, while failing at /-/healthy has the container restarted.
 */
const probe = (path: string) => `
          httpGet:
            path: ${path}
            port: 9090
          initialDelaySeconds: 10
          timeoutSeconds: 10`;

/**
 * The volume "data" comes either from emptyDir or from the claim template, never from both, and
 * the mounts rely on that name. The first container hands it to user 65534, as whom the Prometheus
 * image runs. Equal least and greatest block durations keep Prometheus from merging blocks into
 * larger ones. A file mounted by subPath doesn't follow its config map, so a new configuration
 * needs a restart of the pod.
 */
export const prometheusStatefulSet: TemplateFile = {
  filePath: "03-statefulset.yml.hb",
  contents: `
{{#if prometheus.enabled}}
apiVersion: apps/v1
kind: StatefulSet
metadata:
  name: prometheus
  namespace: ostrel-metrics
spec:
  replicas: {{replicas}}
  serviceName: prometheus
  selector:
    matchLabels:
      name: prometheus
  template:
    metadata:
      labels:
        name: prometheus
      annotations:
        # Has an upgrade start it anew, as it reads its configuration only then.
        extensionVersion: "{{version}}"
    spec:
      serviceAccountName: prometheus
      terminationGracePeriodSeconds: 30${onLinux}
      initContainers:
      - name: chown
        image: docker.io/alpine:3.19
        command: [chown, -R, "65534:65534", /var/lib/prometheus]
        volumeMounts:
        - name: data
          mountPath: /var/lib/prometheus
      containers:
      - name: prometheus
        image: quay.io/prometheus/prometheus:v2.55.1
        args:
        - --web.listen-address=0.0.0.0:9090
        - --config.file=/etc/prometheus/prometheus.yaml
        - --storage.tsdb.path=/var/lib/prometheus
        - --storage.tsdb.retention.time={{retention.time}}
        - --storage.tsdb.retention.size={{retention.size}}
        - --storage.tsdb.min-block-duration=2h
        - --storage.tsdb.max-block-duration=2h
        ports:
        - name: web
          containerPort: 9090
        volumeMounts:
        # By itself, since no volume should lie in another: some nodes can't remove that.
        - name: config
          mountPath: /etc/prometheus/prometheus.yaml
          subPath: prometheus.yaml
        - name: rules
          mountPath: /etc/prometheus/rules
        - name: data
          mountPath: /var/lib/prometheus
        readinessProbe:${probe("/-/ready")}
        livenessProbe:${probe("/-/healthy")}
        resources:
          requests:
            cpu: 100m
            memory: 512Mi
      volumes:
      - name: config
        configMap:
          name: prometheus-config
      - name: rules
        configMap:
          name: prometheus-rules
      {{#unless persistence.enabled}}
      - name: data
        emptyDir: {}
      {{/unless}}
  {{#if persistence.enabled}}
  volumeClaimTemplates:
  - metadata:
      name: data
    spec:
      accessModes: [ReadWriteOnce]
      {{#if persistence.storageClass}}
      storageClassName: "{{persistence.storageClass}}"
      {{/if}}
      resources:
        requests:
          storage: {{persistence.size}}
  {{/if}}
{{/if}}
`,
};

/** Mounted by Prometheus. Users may add rules of their own. */
export const prometheusRules: TemplateFile = {
  filePath: "04-rules.yml",
  contents: `
apiVersion: v1
kind: ConfigMap
metadata:
  name: prometheus-rules
  namespace: ostrel-metrics
`,
};
