/*
 * Runs kube-state-metrics and lets Prometheus find it. The pod's label ties the deployment to the
 * service, whose annotation has the job for service endpoints scrape port 8080.
 */
import type { TemplateFile } from "#kube/manifests/contracts.ts";
import { onLinux } from "./on-linux.ts";

/**
 * One replica is enough: a second would report the same objects again. Switched off, the template
 * renders to blank text.
 */
export const kubeStateMetricsDeployment: TemplateFile = {
  filePath: "14-kube-state-metrics-deployment.yml.hb",
  contents: `
{{#if kubeStateMetrics.enabled}}
apiVersion: apps/v1
kind: Deployment
metadata:
  name: kube-state-metrics
  namespace: ostrel-metrics
spec:
  replicas: 1
  selector:
    matchLabels:
      name: kube-state-metrics
  template:
    metadata:
      labels:
        name: kube-state-metrics
    spec:
      serviceAccountName: kube-state-metrics${onLinux}
      containers:
      - name: kube-state-metrics
        image: registry.k8s.io/kube-state-metrics/kube-state-metrics:v2.11.0
        ports:
        - name: metrics
          containerPort: 8080
        readinessProbe:
          httpGet:
            path: /healthz
            port: 8080
          initialDelaySeconds: 5
          timeoutSeconds: 5
        resources:
          requests:
            cpu: 10m
            memory: 32Mi
          limits:
            cpu: 200m
            memory: 150Mi
{{/if}}
`,
};

/**
 * Not subject to the switch: without the deployment it selects no pod and so yields no target. Its
 * own label is copied to the series by the scrape job's labelmap.
 */
export const kubeStateMetricsService: TemplateFile = {
  filePath: "14-kube-state-metrics-svc.yml",
  contents: `
apiVersion: v1
kind: Service
metadata:
  name: kube-state-metrics
  namespace: ostrel-metrics
  labels:
    name: kube-state-metrics
  annotations:
    prometheus.io/scrape: "true"
spec:
  selector:
    name: kube-state-metrics
  ports:
  - name: metrics
    protocol: TCP
    port: 8080
    targetPort: 8080
`,
};
