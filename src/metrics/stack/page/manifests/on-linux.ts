/** The part of a pod's template that keeps it on Linux: none of the images runs elsewhere. */
export const onLinux = `
      affinity:
        nodeAffinity:
          requiredDuringSchedulingIgnoredDuringExecution:
            nodeSelectorTerms:
            - matchExpressions:
              - key: kubernetes.io/os
                operator: In
                values: [linux]`;
