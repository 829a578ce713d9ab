import type { TemplateFile } from "#kube/manifests/contracts.ts";

/**
 * Used by the jobs for the API server, the kubelet and cAdvisor, which Prometheus asks with the
 * token of its own account, so the cluster role bound to that account must allow it. The text
 * begins with a line break and has none at its end, since it's put right behind a role. Its
 * indentation makes these keys of the job, next to kubernetes_sd_configs.
 */
const tls = `
      scheme: https
      tls_config:
        ca_file: /var/run/secrets/kubernetes.io/serviceaccount/ca.crt
        insecure_skip_verify: true
      bearer_token_file: /var/run/secrets/kubernetes.io/serviceaccount/token`;

/**
 * Has a series count for the namespace that it tells of, not for that of its target: one from
 * kube-state-metrics with namespace="default" gets kubernetes_namespace="default" in place of
 * "ostrel-metrics". The regex needs at least one character, so a series without a namespace keeps
 * the target's value. The default regex would match the empty text too and remove the label.
 */
const copyNamespace = `
      - source_labels: [namespace]
        regex: (.+)
        target_label: kubernetes_namespace`;

/**
 * Indented to sit beside role in the discovery entry. It limits the three jobs that go by
 * annotations to the stack's own namespace, so annotated pods and services elsewhere aren't
 * scraped by them. The jobs for the API server and etcd look in other namespaces and can't use it.
 */
const inOwnNamespace = `
        namespaces:
          names: [ostrel-metrics]`;

/** The configuration of what Prometheus measures, and how it names the nodes and the namespaces of it. */
export const prometheusConfig: TemplateFile = {
  filePath: "02-configmap.yml.hb",
  contents: `
apiVersion: v1
kind: ConfigMap
metadata:
  name: prometheus-config
  namespace: ostrel-metrics
data:
  prometheus.yaml: |
    global:
      scrape_interval: 15s
    {{#if alertManagers}}
    alerting:
      alertmanagers:
      - static_configs:
        - targets:
          {{#each alertManagers}}
          - "{{this}}"
          {{/each}}
    {{/if}}
    rule_files:
    - /etc/prometheus/rules/*.rules
    - /etc/prometheus/rules/*.yaml
    - /etc/prometheus/rules/*.yml
    scrape_configs:

    - job_name: kubernetes-apiservers
      kubernetes_sd_configs:
      - role: endpoints${tls}
      relabel_configs:
      - source_labels:
        - __meta_kubernetes_namespace
        - __meta_kubernetes_service_name
        - __meta_kubernetes_endpoint_port_name
        action: keep
        regex: default;kubernetes;https
      - replacement: apiserver
        target_label: job

    - job_name: kubelet
      kubernetes_sd_configs:
      - role: node${tls}
      relabel_configs:
      - action: labelmap
        regex: __meta_kubernetes_node_label_(.+)
      - replacement: ostrel-metrics
        target_label: kubernetes_namespace
      metric_relabel_configs:${copyNamespace}

    - job_name: kubernetes-cadvisor
      metrics_path: /metrics/cadvisor
      kubernetes_sd_configs:
      - role: node${tls}
      relabel_configs:
      - action: labelmap
        regex: __meta_kubernetes_node_label_(.+)
      metric_relabel_configs:
      - source_labels: [namespace]
        target_label: kubernetes_namespace
      - source_labels: [pod]
        target_label: pod_name
      - source_labels: [container]
        target_label: container_name

    - job_name: etcd
      kubernetes_sd_configs:
      - role: pod
      relabel_configs:
      - source_labels:
        - __meta_kubernetes_namespace
        - __meta_kubernetes_pod_label_component
        action: keep
        regex: kube-system;etcd-scraper-proxy
      - action: labelmap
        regex: __meta_kubernetes_pod_label_(.+)

    - job_name: kubernetes-service-endpoints
      kubernetes_sd_configs:
      - role: endpoints${inOwnNamespace}
      relabel_configs:
      - source_labels: [__meta_kubernetes_service_annotation_prometheus_io_scrape]
        action: keep
        regex: "true"
      - source_labels: [__meta_kubernetes_service_annotation_prometheus_io_scheme]
        regex: (https?)
        target_label: __scheme__
      - source_labels: [__meta_kubernetes_service_annotation_prometheus_io_path]
        regex: (.+)
        target_label: __metrics_path__
      - source_labels:
        - __address__
        - __meta_kubernetes_service_annotation_prometheus_io_port
        regex: (.+?)(?::\\d+)?;(\\d+)
        replacement: $1:$2
        target_label: __address__
      - action: labelmap
        regex: __meta_kubernetes_service_label_(.+)
      - source_labels: [__meta_kubernetes_service_name]
        target_label: job
      - source_labels: [__meta_kubernetes_pod_node_name]
        target_label: kubernetes_node
      - source_labels: [__meta_kubernetes_namespace]
        target_label: kubernetes_namespace
      metric_relabel_configs:${copyNamespace}

    - job_name: kubernetes-services
      metrics_path: /probe
      params:
        module: [http_2xx]
      kubernetes_sd_configs:
      - role: service${inOwnNamespace}
      relabel_configs:
      - source_labels: [__meta_kubernetes_service_annotation_prometheus_io_probe]
        action: keep
        regex: "true"
      - source_labels: [__address__]
        target_label: __param_target
      - replacement: blackbox
        target_label: __address__
      - source_labels: [__param_target]
        target_label: instance
      - action: labelmap
        regex: __meta_kubernetes_service_label_(.+)
      - source_labels: [__meta_kubernetes_service_name]
        target_label: job
      metric_relabel_configs:${copyNamespace}

    - job_name: kubernetes-pods
      kubernetes_sd_configs:
      - role: pod${inOwnNamespace}
      relabel_configs:
      - source_labels: [__meta_kubernetes_pod_annotation_prometheus_io_scrape]
        action: keep
        regex: "true"
      - source_labels: [__meta_kubernetes_pod_annotation_prometheus_io_path]
        regex: (.+)
        target_label: __metrics_path__
      - source_labels:
        - __address__
        - __meta_kubernetes_pod_annotation_prometheus_io_port
        regex: (.+?)(?::\\d+)?;(\\d+)
        replacement: $1:$2
        target_label: __address__
      - action: labelmap
        regex: __meta_kubernetes_pod_label_(.+)
      - source_labels: [__meta_kubernetes_namespace]
        target_label: kubernetes_namespace
      - source_labels: [__meta_kubernetes_pod_name]
        target_label: kubernetes_pod_name
      metric_relabel_configs:${copyNamespace}
`,
};
