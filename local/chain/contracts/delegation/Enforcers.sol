// SPDX-License-Identifier: MIT
pragma solidity ^0.8.28;

import "./Delegation.sol";

error InvalidExecution();

/// Terms: one call, encoded as it must be executed.
contract ExactExecutionEnforcer is CaveatEnforcer {
    function beforeExecution(bytes calldata terms, bytes calldata, bytes32 mode, bytes calldata execution, bytes32)
        external
        pure
    {
        if (mode != SINGLE || keccak256(execution) != keccak256(terms)) revert InvalidExecution();
    }
}

/// Terms: a list of calls, encoded as it must be executed.
contract ExactExecutionBatchEnforcer is CaveatEnforcer {
    function beforeExecution(bytes calldata terms, bytes calldata, bytes32 mode, bytes calldata execution, bytes32)
        external
        pure
    {
        if (mode != BATCH || keccak256(execution) != keccak256(terms)) revert InvalidExecution();
    }
}

/// Terms: a token, who gets it and how much; then the target, value and data of the call that must come before.
contract SpecificActionERC20TransferBatchEnforcer is CaveatEnforcer {
    function beforeExecution(bytes calldata terms, bytes calldata, bytes32 mode, bytes calldata execution, bytes32)
        external
        pure
    {
        if (mode != BATCH || terms.length < 124) revert InvalidExecution();
        Execution[] memory calls = abi.decode(execution, (Execution[]));
        if (calls.length != 2) revert InvalidExecution();
        bytes memory transfer =
            abi.encodeWithSignature("transfer(address,uint256)", address(bytes20(terms[20:40])), uint256(bytes32(terms[40:72])));
        bool isOwnCall = calls[0].target == address(bytes20(terms[72:92]))
            && calls[0].value == uint256(bytes32(terms[92:124])) && keccak256(calls[0].callData) == keccak256(terms[124:]);
        bool isFee = calls[1].target == address(bytes20(terms[0:20])) && calls[1].value == 0
            && keccak256(calls[1].callData) == keccak256(transfer);
        if (!isOwnCall || !isFee) revert InvalidExecution();
    }
}

/// Terms: how often the delegation may be redeemed.
contract LimitedCallsEnforcer is CaveatEnforcer {
    error LimitExceeded();

    /// By the manager that asks, and the delegation.
    mapping(address => mapping(bytes32 => uint256)) public callCounts;

    function beforeExecution(bytes calldata terms, bytes calldata, bytes32, bytes calldata, bytes32 delegationHash)
        external
    {
        uint256 count = ++callCounts[msg.sender][delegationHash];
        if (terms.length != 32 || count > uint256(bytes32(terms))) revert LimitExceeded();
    }
}

/// Terms: 16 bytes with the time after which it may be redeemed, and 16 with the one before which; 0 sets no limit.
contract TimestampEnforcer is CaveatEnforcer {
    error WrongTime();

    function beforeExecution(bytes calldata terms, bytes calldata, bytes32, bytes calldata, bytes32) external view {
        if (terms.length != 32) revert WrongTime();
        (uint128 earliest, uint128 latest) = (uint128(bytes16(terms[0:16])), uint128(bytes16(terms[16:32])));
        if (block.timestamp <= earliest && earliest != 0) revert WrongTime();
        if (block.timestamp >= latest && latest != 0) revert WrongTime();
    }
}

/// Terms: addresses. Only these may redeem.
contract RedeemerEnforcer is CaveatEnforcer {
    error WrongRedeemer();

    function beforeExecution(bytes calldata terms, bytes calldata, bytes32, bytes calldata, bytes32) external view {
        for (uint256 at = 0; at + 20 <= terms.length; at += 20) {
            // Whoever called the manager is also who began the transaction, as the service has a key and no contract.
            if (address(bytes20(terms[at:at + 20])) == tx.origin) return;
        }
        revert WrongRedeemer();
    }
}

/// Terms: addresses. Only these may be called, one at a time.
contract AllowedTargetsEnforcer is CaveatEnforcer {
    function beforeExecution(bytes calldata terms, bytes calldata, bytes32 mode, bytes calldata execution, bytes32)
        external
        pure
    {
        if (mode != SINGLE) revert InvalidExecution();
        for (uint256 at = 0; at + 20 <= terms.length; at += 20) {
            if (bytes20(terms[at:at + 20]) == bytes20(execution[0:20])) return;
        }
        revert InvalidExecution();
    }
}

/// Terms: where in the call's data something must stand, and what.
contract AllowedCalldataEnforcer is CaveatEnforcer {
    function beforeExecution(bytes calldata terms, bytes calldata, bytes32 mode, bytes calldata execution, bytes32)
        external
        pure
    {
        uint256 start = 52 + uint256(bytes32(terms[0:32]));
        uint256 end = start + terms.length - 32;
        if (mode != SINGLE || execution.length < end || keccak256(execution[start:end]) != keccak256(terms[32:])) {
            revert InvalidExecution();
        }
    }
}

/// Terms: the most coins that the call may carry.
contract ValueLteEnforcer is CaveatEnforcer {
    function beforeExecution(bytes calldata terms, bytes calldata, bytes32 mode, bytes calldata execution, bytes32)
        external
        pure
    {
        if (mode != SINGLE || uint256(bytes32(execution[20:52])) > uint256(bytes32(terms))) revert InvalidExecution();
    }
}
