import type { Reporter, TestModule } from 'vitest/node'

/** Names the tests that passed only when they were tried again, and why they had failed: each is to be mended. */
export default class SecondTries implements Reporter {
  onTestRunEnd(modules: readonly TestModule[]) {
    const tests = modules.flatMap((module) => [...module.children.allTests('passed')])
    for (const test of tests.filter((each) => each.diagnostic()?.flaky)) {
      const reason = test.result().errors?.[0]?.message.split('\n', 1)[0]
      console.log(
        `PASSED ONLY ON ITS SECOND TRY: ${test.module.relativeModuleId} > ${test.fullName}`,
      )
      console.log(`  ${reason}`)
    }
  }
}
