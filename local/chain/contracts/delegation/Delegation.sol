// SPDX-License-Identifier: MIT
pragma solidity ^0.8.28;

struct Caveat {
    address enforcer;
    bytes terms;
    bytes args;
}

struct Delegation {
    address delegate;
    address delegator;
    bytes32 authority;
    Caveat[] caveats;
    uint256 salt;
    bytes signature;
}

struct Execution {
    address target;
    uint256 value;
    bytes callData;
}

// ERC-7579 execution modes: one call, or a batch that is undone as a whole.
bytes32 constant SINGLE = 0;
bytes32 constant BATCH = bytes32(uint256(1) << 248);

/// Refuses, by reverting, what the delegator did not allow. The manager asks it before each redemption.
interface CaveatEnforcer {
    function beforeExecution(
        bytes calldata terms,
        bytes calldata args,
        bytes32 mode,
        bytes calldata executionCalldata,
        bytes32 delegationHash
    ) external;
}

interface DelegatingAccount {
    function executeFromExecutor(bytes32 mode, bytes calldata executionCalldata) external payable;
}
