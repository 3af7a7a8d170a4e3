// SPDX-License-Identifier: MIT
pragma solidity ^0.8.28;

import "./Delegation.sol";

/// Runs calls of accounts that have signed for them (ERC-7710), within the caveats that they have signed with them.
contract DelegationManager {
    error InvalidBatch();
    error InvalidAuthority();
    error InvalidDelegate();
    error InvalidSignature();

    event RedeemedDelegation(address indexed delegator, address indexed redeemer, bytes32 indexed delegationHash);

    /// As delegate it lets anybody redeem.
    address public constant ANY_BENEFICIARY = address(0xa11);
    bytes32 public constant ROOT_AUTHORITY = bytes32(type(uint256).max);

    bytes32 private constant DOMAIN_TYPE =
        keccak256("EIP712Domain(string name,string version,uint256 chainId,address verifyingContract)");
    bytes32 private constant CAVEAT_TYPE = keccak256("Caveat(address enforcer,bytes terms)");
    bytes32 private constant DELEGATION_TYPE = keccak256(
        "Delegation(address delegate,address delegator,bytes32 authority,Caveat[] caveats,uint256 salt)Caveat(address enforcer,bytes terms)"
    );
    uint256 private constant HALF_ORDER = 0x7fffffffffffffffffffffffffffffff5d576e7357a4501ddfe92f46681b20a0;

    /// Each context holds one delegation, from the account itself.
    function redeemDelegations(
        bytes[] calldata permissionContexts,
        bytes32[] calldata modes,
        bytes[] calldata executionCallDatas
    ) external {
        if (permissionContexts.length != modes.length || modes.length != executionCallDatas.length) revert InvalidBatch();
        for (uint256 index = 0; index < modes.length; index++) {
            Delegation[] memory delegations = abi.decode(permissionContexts[index], (Delegation[]));
            if (delegations.length != 1) revert InvalidBatch();
            redeem(delegations[0], modes[index], executionCallDatas[index]);
        }
    }

    function redeem(Delegation memory delegation, bytes32 mode, bytes calldata executionCalldata) private {
        if (delegation.authority != ROOT_AUTHORITY) revert InvalidAuthority();
        if (delegation.delegate != ANY_BENEFICIARY && delegation.delegate != msg.sender) revert InvalidDelegate();
        bytes32 delegationHash = getDelegationHash(delegation);
        if (recover(delegationHash, delegation.signature) != delegation.delegator) revert InvalidSignature();
        for (uint256 index = 0; index < delegation.caveats.length; index++) {
            Caveat memory caveat = delegation.caveats[index];
            CaveatEnforcer(caveat.enforcer).beforeExecution(
                caveat.terms, caveat.args, mode, executionCalldata, delegationHash
            );
        }
        DelegatingAccount(delegation.delegator).executeFromExecutor(mode, executionCalldata);
        emit RedeemedDelegation(delegation.delegator, msg.sender, delegationHash);
    }

    function getDelegationHash(Delegation memory delegation) public pure returns (bytes32) {
        bytes32[] memory caveats = new bytes32[](delegation.caveats.length);
        for (uint256 index = 0; index < caveats.length; index++) {
            Caveat memory caveat = delegation.caveats[index];
            caveats[index] = keccak256(abi.encode(CAVEAT_TYPE, caveat.enforcer, keccak256(caveat.terms)));
        }
        return keccak256(
            abi.encode(
                DELEGATION_TYPE,
                delegation.delegate,
                delegation.delegator,
                delegation.authority,
                keccak256(abi.encodePacked(caveats)),
                delegation.salt
            )
        );
    }

    function recover(bytes32 delegationHash, bytes memory signature) private view returns (address) {
        if (signature.length != 65) revert InvalidSignature();
        (bytes32 r, bytes32 s, uint8 v) = (bytes32(0), bytes32(0), 0);
        assembly {
            r := mload(add(signature, 32))
            s := mload(add(signature, 64))
            v := byte(0, mload(add(signature, 96)))
        }
        bytes32 domain = keccak256(
            abi.encode(DOMAIN_TYPE, keccak256("DelegationManager"), keccak256("1"), block.chainid, address(this))
        );
        address signer = ecrecover(keccak256(abi.encodePacked(hex"1901", domain, delegationHash)), v, r, s);
        if (signer == address(0) || uint256(s) > HALF_ORDER) revert InvalidSignature();
        return signer;
    }
}
