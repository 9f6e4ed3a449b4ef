/** Whether a host is this computer. An IPv6 address may stand with or without its brackets. */
export const isLoopback = (host: string) =>
  /^(localhost|.+\.localhost|127\.\d+\.\d+\.\d+|::1|\[::1\])$/i.test(host)
