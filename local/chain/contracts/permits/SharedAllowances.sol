// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

/// Keeps allowances for many tokens, each with an end, given by a call or by signature. It speaks as Permit2 does.
contract SharedAllowances {
    struct PermitDetails {
        address token;
        uint160 amount;
        uint48 expiration;
        uint48 nonce;
    }

    struct PermitSingle {
        PermitDetails details;
        address spender;
        uint256 sigDeadline;
    }

    struct Allowance {
        uint160 amount;
        uint48 expiration;
        uint48 nonce;
    }

    bytes32 private constant DETAILS =
        keccak256("PermitDetails(address token,uint160 amount,uint48 expiration,uint48 nonce)");
    bytes32 private constant SINGLE =
        keccak256(
            "PermitSingle(PermitDetails details,address spender,uint256 sigDeadline)PermitDetails(address token,uint160 amount,uint48 expiration,uint48 nonce)"
        );

    mapping(address => mapping(address => mapping(address => Allowance))) public allowance;

    function DOMAIN_SEPARATOR() public view returns (bytes32) {
        bytes32 domain = keccak256("EIP712Domain(string name,uint256 chainId,address verifyingContract)");
        return keccak256(abi.encode(domain, keccak256("Permit2"), block.chainid, address(this)));
    }

    function approve(address token, address spender, uint160 amount, uint48 expiration) external {
        set(msg.sender, token, spender, amount, expiration);
    }

    function permit(address owner, PermitSingle calldata single, bytes calldata signature) external {
        require(block.timestamp <= single.sigDeadline, "SharedAllowances: too late");
        PermitDetails calldata details = single.details;
        require(allowance[owner][details.token][single.spender].nonce++ == details.nonce, "SharedAllowances: used");
        bytes32 message = keccak256(
            abi.encode(SINGLE, keccak256(abi.encode(DETAILS, details)), single.spender, single.sigDeadline)
        );
        bytes32 hash = keccak256(abi.encodePacked("\x19\x01", DOMAIN_SEPARATOR(), message));
        address signer = ecrecover(
            hash,
            uint8(signature[64]),
            bytes32(signature[0:32]),
            bytes32(signature[32:64])
        );
        require(signer != address(0) && signer == owner, "SharedAllowances: not the owner");
        set(owner, details.token, single.spender, details.amount, details.expiration);
    }

    function set(address owner, address token, address spender, uint160 amount, uint48 expiration) private {
        Allowance storage given = allowance[owner][token][spender];
        given.amount = amount;
        given.expiration = expiration == 0 ? uint48(block.timestamp) : expiration;
    }
}
