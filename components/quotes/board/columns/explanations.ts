/** What the question mark beside a caption says. */
export const explanations: Partial<Record<string, string>> = {
  speculation_degree: '成交量/持仓量，表示该合约的投机活跃度',
}
