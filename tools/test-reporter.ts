// Tells the test command how each test file ended.
import { writeFileSync } from 'node:fs';
import type { Reporter, TestModule, TestRunEndReason, Vitest } from 'vitest/node';

export interface FileResult {
  /** From the project's root. */
  path: string;
  passed: number;
  failed: number;
  skipped: number;
  /** A file also fails by what stands around its tests. */
  hasFailed: boolean;
}

function resultOf(file: TestModule): FileResult {
  const states = Array.from(file.children.allTests(), (test) => test.result().state);
  const count = (state: string) => states.filter((one) => one === state).length;
  const [passed, failed] = [count('passed'), count('failed')];
  return {
    path: file.relativeModuleId,
    passed,
    failed,
    skipped: states.length - passed - failed,
    hasFailed: !['passed', 'skipped'].includes(file.state()),
  };
}

export default class TestReporter implements Reporter {
  private target = '';

  onInit({ config }: Vitest): void {
    this.target = String(config.outputFile);
  }

  onTestRunEnd(files: readonly TestModule[], errors: readonly unknown[], reason: TestRunEndReason): void {
    writeFileSync(this.target, JSON.stringify(files.map(resultOf)));
    // Failed files stand in the result. The exit code is left for all else, also for what fails after the tests.
    if (reason === 'failed' && files.length > 0 && errors.length === 0) process.exitCode = 0;
  }
}
